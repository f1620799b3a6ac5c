#include "tests/driver/Widgets.h"

#include <QAbstractButton>
#include <QAbstractItemView>
#include <QAbstractSlider>
#include <QComboBox>
#include <QDir>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QTabWidget>
#include <QTest>
#include <QTextEdit>

#include "ui/qt/ControlPeers.h"

namespace {

// -1: no item has that text, and it is no place either.
int FindItem(const QString& value, int count, const std::function<QString(int)>& textAt) {
  for (int i = 0; i < count; ++i)
    if (textAt(i).remove('&') == value) return i;
  bool isNumber = false;
  const int place = value.toInt(&isNumber);
  return isNumber && place < count ? place : -1;
}

bool TypeInto(QLineEdit& edit, const QString& value) {
  edit.selectAll();
  edit.insert(value);
  edit.setModified(true);
  return ZR_FinishEdit(&edit);
}

bool ChooseItem(QComboBox& box, const QString& value) {
  const int item =
      box.isEditable() ? box.findText(value) : FindItem(value, box.count(), [&](int i) { return box.itemText(i); });
  if (item < 0) return box.isEditable() && TypeInto(*box.lineEdit(), value);
  box.setCurrentIndex(item);
  emit box.activated(item);
  return true;
}

bool ChooseRow(QAbstractItemView& view, const QString& value) {
  const QAbstractItemModel& rows = *view.model();
  const int row = FindItem(value, rows.rowCount(), [&](int i) { return rows.index(i, 0).data().toString(); });
  if (row < 0) return false;
  view.scrollTo(rows.index(row, 0));
  QTest::mouseClick(view.viewport(), Qt::LeftButton, {}, view.visualRect(rows.index(row, 0)).center());
  return true;
}

bool ChooseTab(QTabWidget& tabs, const QString& value) {
  const int tab = FindItem(value, tabs.count(), [&](int i) { return tabs.tabText(i); });
  if (tab >= 0) tabs.setCurrentIndex(tab);
  return tab >= 0;
}

bool ChooseSegment(QWidget& row, const QString& value) {
  const auto buttons = row.findChildren<QAbstractButton*>(Qt::FindDirectChildrenOnly);
  const int segment = FindItem(value, int(buttons.size()), [&](int i) { return buttons[i]->text(); });
  return segment >= 0 && ZR_ClickControl(buttons[segment]);
}

}  // namespace

QWidget* ZR_FindControl(QWidget* window, Code code) {
  QWidget* hidden = nullptr;
  for (QWidget* const each : window ? QWidgetList{window} : QApplication::topLevelWidgets()) {
    if (!each->isVisible()) continue;
    for (QWidget* const control : each->findChildren<QWidget*>()) {
      if (ZR_CodeOf(*control) != code || control->window() != each) continue;
      if (control->isVisible()) return control;
      if (!hidden) hidden = control;
    }
  }
  return hidden;
}

bool ZR_SetControl(QWidget* control, std::string_view value) {
  if (!control || !control->isEnabled()) return false;
  const QString text = QString::fromUtf8(value);
  if (auto* const edit = qobject_cast<QLineEdit*>(control)) return TypeInto(*edit, text);
  if (auto* const box = qobject_cast<QComboBox*>(control)) return ChooseItem(*box, text);
  if (auto* const view = qobject_cast<QAbstractItemView*>(control)) return ChooseRow(*view, text);
  if (auto* const tabs = qobject_cast<QTabWidget*>(control)) return ChooseTab(*tabs, text);
  if (auto* const button = qobject_cast<QAbstractButton*>(control))
    return button->isChecked() == (text == "1") || ZR_ClickControl(button);
  if (qobject_cast<QAbstractSlider*>(control)) return control->setProperty("value", text.toInt());
  if (qobject_cast<QPlainTextEdit*>(control) || qobject_cast<QTextEdit*>(control))
    return control->setProperty("plainText", text);
  return ChooseSegment(*control, text);
}

bool ZR_ClickControl(QWidget* control) {
  if (!control || !control->isEnabled()) return false;
  if (auto* const button = qobject_cast<QAbstractButton*>(control))
    button->click();
  else
    QTest::mouseClick(control, Qt::LeftButton);
  return true;
}

void ZR_LeavePicture(QWidget& window, std::string_view name) {
  const QString folder = qEnvironmentVariable("ZR_PICTURES");
  if (folder.isEmpty() || !QDir().mkpath(folder)) return;
  window.grab().save(QDir(folder).filePath(QString::fromUtf8(name).replace('/', '-') + ".png"));
}
