// The words of the driver's scripts.
#include <QAbstractButton>
#include <QAbstractItemView>
#include <QApplication>
#include <QFileDialog>
#include <QKeySequence>
#include <QLineEdit>
#include <QRegularExpression>
#include <QTest>
#include <QWidget>

#include "app/MenuBar.h"
#include "app/commands/CommandTable.h"
#include "app/documents/Export.h"
#include "app/documents/Save.h"
#include "core/platform/RunProgram.h"
#include "core/text/Numbers.h"
#include "cutting/devices/Output.h"
#include "cutting/dialogs/CutQuestions.h"
#include "cutting/dialogs/VyrnCutUI.h"
#include "cutting/models/VyrnCutterList.h"
#include "cutting/transports/Ports.h"
#include "document/Report.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectFamily.h"
#include "document/objects/VyrnObject.h"
#include "tests/driver/Disk.h"
#include "tests/driver/Driver.h"
#include "tests/driver/SerialCutter.h"
#include "tests/driver/Widgets.h"
#include "tools/Tools.h"
#include "trace/GatheredTraces.h"

namespace {

// The mouse on the mat, in inches.
template <void (CZR_VyrnControlMatUI::*kHandler)(const MouseEvent&)>
bool SendMouse(Driver& driver, const Words& words) {
  CZR_VyrnControlMatUI& mat = driver.GetWindow().GetMatView();
  const Point inches{ZR_StringToDouble(words[0]), ZR_StringToDouble(words[1])};
  driver.GetWindow().GetNative().GetWidget()->activateWindow();  // as a click does
  mat.SetFocus();
  const MatGeometry& geometry = mat.GetGeometry();
  (mat.*kHandler)({.at = geometry.DocToView(inches) + geometry.GetScrollPosition(), .clicks = 1});
  return true;
}

// Without a window manager no window is active once a dialog has closed.
QWidget* GetFocus(Driver& driver) {
  if (QWidget* const focus = QApplication::focusWidget()) return focus;
  QWidget* const window = driver.GetWindow().GetNative().GetWidget();
  return window->focusWidget() ? window->focusWidget() : window;
}

// "Escape", "a", "Shift+Left", "Ctrl+N": as typed, to whatever has the focus.
bool PressKey(Driver& driver, const Words& words) {
  const QKeySequence keys(QString::fromStdString(words[0]));
  if (keys.isEmpty()) return false;
  QTest::keyClick(GetFocus(driver), keys[0].key(), keys[0].keyboardModifiers());
  return true;
}

// A key for each character.
bool Type(Driver& driver, const Words& words) {
  for (const char32_t character : QString::fromStdString(words[0]).toStdU32String()) {
    const auto key = Qt::Key(QChar::toUpper(character));
    QTest::sendKeyEvent(QTest::Click, GetFocus(driver), key, QString::fromUcs4(&character, 1), Qt::NoModifier);
  }
  return true;
}

// In a file panel the name is the control "file".
bool Set(Driver&, QWidget* dialog, const Words& words) {
  auto* const files = qobject_cast<QFileDialog*>(dialog);
  if (!files || words[0] != "file") return ZR_SetControl(ZR_FindControl(dialog, ZR_ReadCode(words[0])), words[1]);
  auto* const name = files->findChild<QLineEdit*>("fileNameEdit");
  name->selectAll();
  name->insert(QString::fromStdString(words[1]));  // as pasted
  return true;
}

// What is there in a list of folders; a panel fills its own while it goes on.
QModelIndex FindFolder(const QAbstractItemView& list, const QString& name) {
  const QModelIndex first = list.model()->index(0, 0, list.rootIndex());
  return list.model()->match(first, Qt::DisplayRole, name, 1, Qt::MatchFixedString).value(0);
}

// In a file panel, by one of its buttons ("toParent", "back"), or to a folder in its list or among its places.
bool Go(Driver&, QWidget* panel, const Words& words) {
  const QString name = QString::fromStdString(words[0]);
  if (auto* const button = panel->findChild<QAbstractButton*>(name + "Button")) {
    QTest::mouseClick(button, Qt::LeftButton);
    return true;
  }
  auto* view = panel->findChild<QAbstractItemView*>("sidebar");
  if (!FindFolder(*view, name).isValid()) view = panel->findChild<QAbstractItemView*>("treeView");
  if (!QTest::qWaitFor([&] { return FindFolder(*view, name).isValid(); })) return false;
  const QPoint at = view->visualRect(FindFolder(*view, name)).center();
  QTest::mouseClick(view->viewport(), Qt::LeftButton, {}, at);
  if (view->objectName() == "treeView") QTest::mouseDClick(view->viewport(), Qt::LeftButton, {}, at);
  return true;
}

bool Click(Driver&, QWidget* dialog, const Words& words) {
  return ZR_ClickControl(ZR_FindControl(dialog, ZR_ReadCode(words[0])));
}

// "Up Shift+Left Return", to one control; in a file panel "list" is that of its files.
bool HitKeys(Driver&, QWidget* dialog, const Words& words) {
  const bool isList = qobject_cast<QFileDialog*>(dialog) && words[0] == "list";
  QWidget* const control =
      isList ? dialog->findChild<QWidget*>("treeView") : ZR_FindControl(dialog, ZR_ReadCode(words[0]));
  if (!control) return false;
  for (const QString& name : QString::fromStdString(words[1]).split(' ')) {
    const QKeyCombination key = QKeySequence(name)[0];
    QTest::keyClick(control, key.key(), key.keyboardModifiers());
  }
  return true;
}

bool ListValues(Driver& driver, QWidget* dialog, const Words&) {
  QWidget* const window = dialog ? dialog : driver.GetWindow().GetNative().GetWidget();
  for (const Code code : ZR_ListValues(*window))
    driver.Out() << ZR_CodeText(code) << " " << *ZR_ReadControl(ZR_FindControl(window, code)) << "\n";
  return true;
}

// Makes a script's files, and looks at those that the program has left.
bool RunShell(Driver& driver, const Words& words) {
  const auto result = ZR_RunProgram({"sh", "-c", words[0]}, std::chrono::seconds(120));
  if (result) driver.Out() << result->output;
  return result && result->status == 0;
}

// Most scripts want any document: they are asked for a new one only if they have something to set.
bool SendCommand(Driver& driver, const Words& words) {
  const Code code = ZR_ReadCode(words[0]);
  if (code != "new "_code || driver.HasStepsForDialog()) return driver.GetWindow().OnCommand(code);
  driver.GetWindow().NewDocument();
  return true;
}

bool ListUnbuilt(Driver& driver, const Words&) {
  for (const MenuRow& item : ZR_MenuRows()) {
    const Command* const row = item.code != 0 ? ZR_FindCommand(item.code) : nullptr;
    if (!row || row->run) continue;
    CZR_String title = row->title ? row->title(driver.GetWindow(), row->arg) : CZR_String(item.text);
    title.ReplaceAll("&", "");
    driver.Out() << "unbuilt "
                 << (row->entries ? CZR_String(std::to_string(item.code)) : CZR_String(ZR_CodeText(item.code))) << " "
                 << title << "\n";
  }
  for (const auto& [tool, name] : CZR_VyrnToolsPanel::ListTools())
    if (!ZR_FindTool(tool)) driver.Out() << "unbuilt " << tool << " " << CZR_String(name) << "\n";
  return true;
}

// Of two brands with one company, the one that has the model.
bool ChooseCutter(Driver& driver, const Words& words) {
  for (CZR_VyrnCutter* const cutter : ZR_CutterCatalogue().GetCutters()) {
    const bool isNamed =
        ZR_IsEqualNoCase(cutter->GetCompanyName(), words[0]) || words[0] == cutter->GetBrand().shortName;
    if (!isNamed || !cutter->SelectModelByName(words[1])) continue;
    // Jobs lie as on the mat on rolls, too, so that a script can compare their lines with the drawing.
    std::optional<CutMode>& mode = cutter->GetSettings().cutMode;
    if (!mode) mode = CutMode::Wysiwyg;
    ZR_UserCutters().AddUnique(*cutter);
    ZR_UserCutters().SetCurrent(cutter);
    driver.GetWindow().OnCurrentCutterChanged();
    return true;
  }
  return false;
}

// As who leaves the Cut window as it is, and saves the cut under that name.
bool Cut(Driver& driver, const Words& words) {
  CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
  if (!cutter || !driver.GetWindow().GetCurrentPage()) return false;
  bool isSaved = false;
  const auto dialogs = ZR_CutDialogs();
  const auto save = [&](CutSession& session) {
    CZR_VyrnCutJobList& jobs = session.jobs;
    if (std::exchange(isSaved, false)) return CutAnswer::kStop;  // it could not be written
    if (!session.BuildJobs(jobs.plan.jobs)) return CutAnswer::kStop;
    if (jobs.GetJobs().empty()) return ZR_TellOfNothingToCut(session), CutAnswer::kStop;
    if (!ZR_AgreesToJobs(session)) return CutAnswer::kStop;
    jobs.savePath = CZR_Path(words[0]);
    isSaved = true;
    return CutAnswer::kSave;
  };
  for (const CutDialog each : {CutDialog::Cut, CutDialog::Engrave}) ZR_CutDialogs()[each] = save;
  CZR_VyrnCutUI(driver.GetWindow(), *cutter).Start(CutRoad::Cut);
  ZR_CutDialogs() = dialogs;
  return isSaved;
}

// From now on a cutter is plugged in: what its dialogs and jobs send it ends up in that file.
bool PlugIn(Driver&, const Words& words) {
  for (auto& [dialog, run] : ZR_CutDialogs()) {
    run = [real = run, file = CZR_Path(words[0])](CutSession& session) {
      if (CZR_VyrnDevice* const device = session.GetDevice()) device->SetOpener([=] { return ZR_OpenPlotFile(file); });
      return real(session);
    };
  }
  return true;
}

std::optional<SerialCutter>& GetSerialCutter() {
  static std::optional<SerialCutter> cutter;
  return cutter;
}

// A cutter listens on a pseudo-terminal of that name. It needs none of the pauses that real ones get.
bool PlugInSerial(Driver&, const Words& words) {
  ZR_DeviceSleeper() = [](auto) { std::this_thread::sleep_for(std::chrono::milliseconds(1)); };
  return GetSerialCutter().emplace(words[0]).IsThere();
}

bool KeepArrived(Driver&, QWidget*, const Words& words) {
  std::optional<SerialCutter>& cutter = GetSerialCutter();
  return cutter && cutter->IsThere() && CZR_Path(words[0]).WriteWholeFile(cutter->TakeArrived());
}

bool Report(Driver& driver, const Words&) {
  const CZR_VyrnDocument* const document = driver.GetWindow().GetDocument();
  driver.Out() << (document ? ZR_ReportDocument(*document, ReportIds::Hidden) : "no document\n");
  return true;
}

// The objects of the current page in inches, rounded: for scripts whose output should outlast small changes.
bool Summarise(Driver& driver, const Words&) {
  const CZR_VyrnPage* const page = driver.GetWindow().GetCurrentPage();
  if (!page) return false;
  page->GetRoot().Walk([&](const CZR_VyrnObject& object) {
    if (object.IsRoot()) return;
    const auto round = [](double inches) { return std::round(inches * 100) / 100 + 0; };
    driver.Out() << std::string(std::size_t(ZR_GetDepth(object)) * 2, ' ')
                 << ZR_FormatText("kind %d '%s' at %.2f %.2f size %.2f %.2f paths %d\n", int(object.GetKind()),
                                  object.GetOwn(Attributes::Name), round(object.GetPosition().x),
                                  round(object.GetPosition().y), round(object.GetWidth()), round(object.GetHeight()),
                                  object.GetPathCount());
  });
  return true;
}

// What a pattern finds in a file, in one line; what is found again at once is said once.
bool ListMatches(Driver& driver, const Words& words) {
  const std::optional<Bytes> bytes = CZR_Path(words[0]).ReadWholeFile();
  if (!bytes) return false;
  const std::string_view text = ZR_AsText(*bytes);
  const QRegularExpression pattern(QString::fromStdString(words[1]));
  QString last;
  driver.Out() << "matches";
  for (const auto& match : pattern.globalMatch(QString::fromLatin1(text.data(), std::ssize(text)))) {
    if (std::exchange(last, match.captured()) != last) driver.Out() << " " << last.toStdString();
  }
  return bool(driver.Out() << "\n");
}

bool TakePicture(Driver& driver, QWidget* dialog, const Words& words) {
  return (dialog ? dialog : driver.GetWindow().GetNative().GetWidget())->grab().save(QString::fromStdString(words[0]));
}

// "silent ~/share": from now on that folder has this trouble; "none" ends it.
bool TroubleDisk(Driver&, QWidget*, const Words& words) {
  constexpr std::pair<std::string_view, DiskTrouble> kWords[] = {{"none", DiskTrouble::None},
                                                                 {"silent", DiskTrouble::Silent},
                                                                 {"unread", DiskTrouble::Unread},
                                                                 {"asleep", DiskTrouble::Asleep},
                                                                 {"full", DiskTrouble::Full}};
  const auto* const word =
      std::ranges::find(kWords, std::string_view(words[0]), &std::pair<std::string_view, DiskTrouble>::first);
  if (word == std::end(kWords)) return false;
  ZR_SetDiskTrouble(word->second, words[1]);
  return true;
}

bool Trace(Driver& driver, const Words& words) {
  std::optional<TraceSource> source = TraceSource::FromFile(CZR_Path(words[0]));
  if (!source) return false;
  CZR_VyrnTraceSettings defaults;
  TraceRun run(defaults);
  run.SetSource(std::move(*source));
  GatheredTraces traces;
  ObjectPtr traced = run.TraceResult().object;
  return traced && traces.Add(std::move(traced), run) &&
         driver.GetWindow().AddObjectToPage(traces.Take(run), {Placing::AsItIs});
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
    {"section", 1,  // of the side bar, by its place from 0
     [](Driver& driver, const Words& words) {
       const unsigned long panel = ZR_StringToULong(words[0]);
       if (panel < Panel::PanelCount) driver.GetWindow().GetSideBar().ShowSection(Panel(panel));
       return panel < Panel::PanelCount;
     }},
    {"command", 1, SendCommand},
    {"answer", 1, [](Driver& driver, const Words& words) { return driver.AddAnswer(ZR_ReadCode(words[0])), true; }},
    {"press", 2, SendMouse<&CZR_VyrnControlMatUI::OnMouseDown>},
    {"drag", 2, SendMouse<&CZR_VyrnControlMatUI::OnMouseMove>},
    {"release", 2, SendMouse<&CZR_VyrnControlMatUI::OnMouseUp>},
    {"key", 1, PressKey},
    {"type", 1, Type},
    {"cutter", 2, ChooseCutter},
    {"cut", 1, Cut},
    {"plug", 1, PlugIn},
    {"serial", 1, PlugInSerial},
    {"arrived", 1, nullptr, KeepArrived},  // what it has got meanwhile goes into that file
    {"shell", 1, RunShell},
    {"disk", 2, nullptr, TroubleDisk},
    {"trace", 1, Trace},
    {"report", 0, Report},
    {"summary", 0, Summarise},
    {"matches", 2, ListMatches},
    {"unbuilt", 0, ListUnbuilt},
    {"set", 2, nullptr, Set},
    {"click", 1, nullptr, Click},
    {"go", 1, nullptr, Go},
    {"values", 0, nullptr, ListValues},  // of all controls
    {"change", 1, nullptr,               // a control, to whatever other value it takes
     [](Driver&, QWidget* dialog, const Words& words) { return ZR_ChangeControl(dialog, ZR_ReadCode(words[0])); }},
    {"keys", 2, nullptr, HitKeys},
    {"picture", 1, nullptr, TakePicture},
    {"behind", 1, nullptr,  // a picture of the main window while a dialog is open
     [](Driver& driver, QWidget*, const Words& words) { return TakePicture(driver, nullptr, words); }},
};

}  // namespace

std::span<const DriverCommand> ZR_DriverCommands() { return kCommands; }
