// The words of the driver's scripts.
#include <QApplication>
#include <QKeySequence>
#include <QTest>
#include <QWidget>
#include <iostream>

#include "app/documents/Export.h"
#include "app/documents/Save.h"
#include "core/text/Numbers.h"
#include "cutting/models/VyrnCutterList.h"
#include "document/Report.h"
#include "tests/driver/Driver.h"

namespace {

// The mouse on the mat, in inches.
template <void (CZR_VyrnControlMatUI::*kHandler)(const MouseEvent&)>
bool SendMouse(Driver& driver, const Words& words) {
  CZR_VyrnControlMatUI& mat = driver.GetWindow().GetMatView();
  const Point inches{ZR_StringToDouble(words[0]), ZR_StringToDouble(words[1])};
  const MatGeometry& geometry = mat.GetGeometry();
  (mat.*kHandler)({.at = geometry.DocToView(inches) + geometry.GetScrollPosition(), .clicks = 1});
  return true;
}

// "Escape", "a", "Shift+Left", "Ctrl+N": as typed, to whatever has the focus.
bool PressKey(Driver& driver, const Words& words) {
  const QKeySequence keys(QString::fromStdString(words[0]));
  if (keys.isEmpty()) return false;
  QWidget* const focus = QApplication::focusWidget();
  QTest::keyClick(focus ? focus : driver.GetWindow().GetNative().GetWidget(), keys[0].key(),
                  keys[0].keyboardModifiers());
  return true;
}

bool ChooseCutter(Driver&, const Words& words) {
  CZR_VyrnCutter* const cutter = ZR_CutterCatalogue().FindByCompany(words[0]);
  if (!cutter || !cutter->SelectModelByName(words[1])) return false;
  ZR_UserCutters().AddUnique(*cutter);
  return ZR_UserCutters().SetCurrent(cutter);
}

bool Report(Driver& driver, const Words&) {
  const CZR_VyrnDocument* const document = driver.GetWindow().GetDocument();
  std::cout << (document ? ZR_ReportDocument(*document, ReportIds::Hidden) : "no document\n");
  return true;
}

bool TakePicture(Driver& driver, const Words& words) {
  return driver.GetWindow().GetNative().GetWidget()->grab().save(QString::fromStdString(words[0]));
}

constexpr DriverCommand kCommands[] = {
    {"open", 1, [](Driver& driver, const Words& words) { return driver.GetWindow().OpenFile(CZR_Path(words[0])); }},
    {"save", 1, [](Driver& driver, const Words& words) { return ZR_SaveTo(driver.GetWindow(), CZR_Path(words[0])); }},
    {"export", 1,
     [](Driver& driver, const Words& words) { return ZR_ExportTo(driver.GetWindow(), CZR_Path(words[0])); }},
    {"tool", 1,
     [](Driver& driver, const Words& words) {
       driver.GetWindow().SelectTool(int(ZR_StringToLong(words[0])));
       return true;
     }},
    {"command", 1,
     [](Driver& driver, const Words& words) { return driver.GetWindow().OnCommand(ZR_ReadCode(words[0])); }},
    {"answer", 1, [](Driver& driver, const Words& words) { return driver.AddAnswer(ZR_ReadCode(words[0])), true; }},
    {"press", 2, SendMouse<&CZR_VyrnControlMatUI::OnMouseDown>},
    {"drag", 2, SendMouse<&CZR_VyrnControlMatUI::OnMouseMove>},
    {"release", 2, SendMouse<&CZR_VyrnControlMatUI::OnMouseUp>},
    {"key", 1, PressKey},
    {"cutter", 2, ChooseCutter},
    {"report", 0, Report},
    {"picture", 1, TakePicture},
};

}  // namespace

std::span<const DriverCommand> ZR_DriverCommands() { return kCommands; }
