// Which controls of a window have a value, and how each kind is given another one.
#include <QAbstractButton>
#include <QAbstractItemView>
#include <QAbstractSlider>
#include <QApplication>
#include <QComboBox>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QPointer>
#include <QRegularExpression>
#include <QStackedWidget>
#include <QTextEdit>
#include <algorithm>

#include "tests/driver/Widgets.h"
#include "ui/qt/ControlPeers.h"

namespace {

// On a tab in front or behind another one.
bool CanBeShown(const QWidget& control) {
  for (const QWidget* each = &control; !each->isWindow(); each = each->parentWidget())
    if (each->isHidden() && !qobject_cast<const QStackedWidget*>(each->parentWidget())) return false;
  return true;
}

// A row of buttons, of which one is down.
QList<QAbstractButton*> GetSegments(const QWidget& control) {
  QList<QAbstractButton*> segments = control.findChildren<QAbstractButton*>(Qt::FindDirectChildrenOnly);
  segments.removeIf([](const QAbstractButton* each) { return !each->isCheckable() || ZR_CodeOf(*each) != 0; });
  return segments;
}

QStringList GetOthers(const QWidget& control, const QString& value) {
  if (const auto* const box = qobject_cast<const QComboBox*>(&control); box && !box->isEditable()) {
    QStringList texts;
    for (int i = 1; i < box->count(); ++i) {
      const int place = (box->currentIndex() + i) % box->count();
      if (!box->itemText(place).isEmpty()) texts << box->itemText(place);
    }
    return texts;
  }
  if (const auto* const button = qobject_cast<const QAbstractButton*>(&control)) return {value == "1" ? "0" : "1"};
  static const QRegularExpression number("^\\s*(-?[0-9]+(\\.[0-9]+)?)(.*)$");
  const QRegularExpressionMatch match = number.match(value);
  if (!match.hasMatch()) return {value + "x", "1"};
  QStringList numbers;
  for (const double step : {1., -1., 5., 0.25, -0.25})
    numbers << QString::number(match.captured(1).toDouble() + step) + match.captured(3);
  return numbers;
}

}  // namespace

std::optional<std::string> ZR_ReadControl(const QWidget* control) {
  if (const auto* const edit = qobject_cast<const QLineEdit*>(control)) return edit->text().toStdString();
  if (const auto* const box = qobject_cast<const QComboBox*>(control)) return box->currentText().toStdString();
  if (const auto* const slider = qobject_cast<const QAbstractSlider*>(control)) return std::to_string(slider->value());
  if (const auto* const text = qobject_cast<const QPlainTextEdit*>(control)) return text->toPlainText().toStdString();
  if (const auto* const text = qobject_cast<const QTextEdit*>(control)) return text->toPlainText().toStdString();
  if (const auto* const button = qobject_cast<const QAbstractButton*>(control))
    return button->isCheckable() ? std::optional(button->isChecked() ? "1" : "0") : std::nullopt;
  if (!control || qobject_cast<const QAbstractItemView*>(control)) return {};
  const QList<QAbstractButton*> segments = GetSegments(*control);
  const auto chosen = std::ranges::find_if(segments, &QAbstractButton::isChecked);
  if (chosen == segments.end()) return {};
  return std::to_string(chosen - segments.begin());
}

std::vector<Code> ZR_ListValues(const QWidget& window) {
  std::vector<Code> codes;
  for (const QWidget* const control : window.findChildren<QWidget*>()) {
    const Code code = ZR_CodeOf(*control);
    const bool isOurs = code != 0 && control->window() == &window && CanBeShown(*control);
    if (isOurs && std::ranges::count(codes, code) == 0 && ZR_ReadControl(control)) codes.push_back(code);
  }
  return codes;
}

bool ZR_ChangeControl(QWidget* window, Code code) {
  const QPointer<QWidget> control(ZR_FindControl(window, code));
  const std::optional<std::string> value = ZR_ReadControl(control);
  if (!value) return false;
  for (const QString& other : GetOthers(*control, QString::fromStdString(*value))) {
    if (!ZR_SetControl(control, other.toStdString())) continue;
    QApplication::processEvents();
    if (!control || ZR_ReadControl(control) != value) return true;
  }
  return false;
}
