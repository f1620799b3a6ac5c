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

// What is called when the user uses a widget of any kind; never for what the program sets.
struct WidgetEvents {
  std::function<void()> action;   // clicked, chosen, moved
  std::function<void()> editEnd;  // typed text is complete
};
void ZR_ConnectEvents(QWidget& widget, QObject& listener, const WidgetEvents& events);

// Hands over what is being typed into the widget; false: nothing was.
bool ZR_FinishEdit(QWidget* widget);

QLineEdit* ZR_LineOf(QWidget* widget);  // the line edit in which its text is typed, be it only a part of it; null: none

QString ZR_WithoutMarks(QString title);  // a title as it is shown: "Print & Cut" for "&Print && Cut"
