// The plain widgets of a layout, and what is read from their properties.
#pragma once

#include <functional>
#include <string_view>

#include "core/Code.h"

class QLineEdit;
class QObject;
class QString;
class QWidget;

// The dynamic property `code` of a widget; 0: it has none.
Code ZR_CodeOf(const QWidget& widget);

// What a user does with a widget of any kind; never what the program sets.
struct WidgetEvents {
  std::function<void()> action;   // clicked, chosen, moved
  std::function<void()> editEnd;  // typed text is complete
};
void ZR_TellOf(QWidget& widget, QObject& listener, const WidgetEvents& events);

// Hands over what is being typed into the widget; false: nothing was.
bool ZR_FinishEdit(QWidget* widget);

QLineEdit* ZR_LineOf(QWidget* widget);  // what is typed into: the widget itself or part of it; null: nothing

QString ZR_WithoutMarks(QString title);  // "&Print && Cut" as it is shown
