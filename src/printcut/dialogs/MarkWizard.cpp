#include "printcut/dialogs/MarkWizard.h"

#include "core/MessageBox.h"
#include "core/files/VyrnAppFolders.h"
#include "cutting/dialogs/CutQuestions.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectCollect.h"
#include "print/PageMarks.h"
#include "workspace/CommandCodes.h"
#include "workspace/DisplayUnit.h"
#include "workspace/VyrnWorkspaceUI.h"

namespace Text {
constexpr TextId kCameraFails{27004}, kMarksSpanNothing{27005}, kFartherApart{27021}, kCloserTogether{27022};
constexpr TextId kAsLastPrinted{27024};
constexpr TextId kPastLeft{27006}, kPastTop{27007}, kPastRight{27008}, kPastBottom{27009};
}  // namespace Text

// Asks the user if the marks lie farther apart or closer together than printers and a hand that points at them explain.
static bool MayStretch(const RegMarkCorrection& correction, const CZR_DoubleRect& marks) {
  constexpr double kTrue = 0.01, kPointed = 0.01;  // a part of the length; inches
  const auto excess = [](double scale, double length) {
    return std::abs(scale - 1) * length > kTrue * length + kPointed ? scale - 1 : 0;
  };
  const double x = excess(correction.scale.x, marks.Width()), y = excess(correction.scale.y, marks.Height());
  if (x == 0 && y == 0) return true;
  const double most = std::abs(x) > std::abs(y) ? x : y;
  const CZR_String question =
      ZR_FormatText(CZR_String(most > 0 ? Text::kFartherApart : Text::kCloserTogether), std::abs(most) * 100);
  return CZR_MessageBox{ZR_MB_YESNO | ZR_MB_ICONWARNING, CZR_String(Text::kProduct), question}.Show() == Answer::kOk;
}

MarkWizard::MarkWizard(CutSession& session, std::string_view hintFolder)
    : ControllerDialog(*session.GetDevice(), hintFolder),
      m_session(session),
      m_settings(session.cutter.GetSettings()),
      m_preview(session.cutter, session.document, ZR_GetDisplayUnit(session.workspace)),
      m_material(session.cutter, {.session = &session}) {}

Code MarkWizard::Run() {
  if (const MarkError error = m_session.marks->error; error != MarkError::None) {
    constexpr TextId kTexts[] = {Text::kPastLeft, Text::kPastTop, Text::kPastRight, Text::kPastBottom};
    ZR_MessageBoxById(kTexts[int(error) - int(MarkError::PastLeft)]);
    return Answer::kCancel;
  }
  GetRegMarks().SetEnabled(true);
  m_session.showJobs = [this] { ShowJobs(); };
  const Code answer = DoModal("CZRNS_VyrnHpglPrint2CutWindowController");
  m_session.showJobs = nullptr;
  GetRegMarks().SetEnabled(false);
  return answer;
}

void MarkWizard::InitControls() {
  ControllerDialog::InitControls();
  AttachControls({{"bPrv"_code, &m_previous},
                  {"bNxt"_code, &m_next},
                  {"bPrn"_code, &m_print},
                  {"bCal"_code, &m_calibrate},
                  {"bLok"_code, &m_look},
                  {"xMrk"_code, &m_marksBox},
                  {"xPad"_code, &m_padBox},
                  {"uPrv"_code, &m_preview},
                  {"sJob"_code, &m_outlook},
                  {"uCam"_code, &m_camera},
                  {"mCam"_code, &m_cameras},
                  {"sCam"_code, &m_cameraLabel}});
  m_material.Create(*this, "uMat"_code);
  AddCheck("cFSp"_code, m_settings.useSoftwareSpeed, [this] { m_material.Reload(); });
  ShowWhen("cFSp"_code, [this] { return HasAny(m_settings.GetTraits().flags, ModelFlags::SoftwareSpeedBox); });
  m_outlook.m_OnPick.Add([this](std::size_t part) {
    if (part >= m_parts.size()) return;
    if (m_parts[part].switches) return m_parts[part].switches(m_session);
    m_preview.Mark(m_parts[part].objects);
  });
  const auto take = [this] { ZR_TakeChoices(m_session); };
  AddCheck("cSee"_code, m_session.jobs.plan.asSeen, take);
  AddCheck("cEdg"_code, m_session.jobs.plan.outerIsSheet, take);
  // The label that the page is cut as it is now: of an older print only the marks are known. TakeSheet has set
  // `printed`, or there would be no marks and no wizard.
  ShowWhen("sNow"_code, [this] { return m_session.printed->AreOfPrint() && !m_session.sheet->page; });
  m_look.Show(false);  // only a cutter with a camera of its own has it
  ListCameras();
  ShowJobs();
}

// Shows the jobs over the sheet as it was printed, whose marks lead the cut to where it lies.
void MarkWizard::ShowJobs() {
  const CZR_VyrnCutJobList& jobs = m_session.jobs;
  const SheetPtr sheet = jobs.GetPrinted();
  JobLook look;
  bool isAsNow = true;
  const auto find = [&] {
    look = ZR_FindLook(jobs, m_session.cutter);
    isAsNow = !sheet || ZR_LooksAsPrinted(*sheet, *m_session.document.GetCurrentPage());
  };
  if (!m_session.BuildJobs(jobs.plan.jobs) || !m_session.Work(find)) {
    m_preview.SetData({});
    After({}, [this] { Leave(Answer::kCancel); });  // the user has not waited, maybe while the window was being set up
    return;
  }
  // The printed sheet's copy of the page has no pictures, so the page itself is shown while it looks the same.
  CZR_VyrnPage& page = sheet && sheet->page && !isAsNow ? *sheet->page : *m_session.document.GetCurrentPage();
  ZR_CollectPrintable(page.GetRoot(), look.print);
  for (const ObjectPtr& mark : m_session.marks->shapes) look.marks.push_back(mark.get());
  JobOutlook outlook = ZR_FindOutlook(m_session, look.pieces);
  // The user may have changed a text since, and would look for it in the preview. So this is told first, as a warning.
  if (!isAsNow)
    outlook.parts.insert(outlook.parts.begin(), {.text = CZR_String(Text::kAsLastPrinted), .spoilsJob = true});
  m_outlook.SetParts(ZR_GetLabelParts(outlook.parts));
  m_parts = std::move(outlook.parts);
  look.doubtful = std::move(outlook.doubtful);
  const bool isKnown = sheet && sheet->paper != Point();
  const PageFormat paper = isKnown ? PageFormat{.paper = sheet->paper} : ZR_GetPageFormat(m_session.document);
  m_preview.SetData(
      {.look = std::move(look), .bounds = jobs.GetBounds(), .sheet = paper.GetPaperOnMat(m_session.document.GetMat())});
}

void MarkWizard::ListCameras() {
  const bool isOff = CZR_Path().SetInFolder("camera_disable.txt", GetAppFolders()[AppFolder::Data]).FileExists();
  if (!isOff && !m_session.cutter.GetTraits().hasCamera) m_cameraNames = ZR_Cameras().list();
  m_cameraNames.emplace(m_cameraNames.begin(), Text::kNotSet);
  m_cameras.SetItems(m_cameraNames);
  m_cameras.Show(m_cameraNames.size() > 1);
  m_cameraLabel.Show(m_cameraNames.size() > 1);
  m_camera.Show(false);
  const auto chosen = std::ranges::find(m_cameraNames, m_settings.camera);
  if (chosen == m_cameraNames.end()) return;
  m_cameras.SetCurSel(int(chosen - m_cameraNames.begin()));
  m_camera.Show(m_camera.StartCamera(*chosen));
}

void MarkWizard::ChooseCamera() {
  const int item = m_cameras.GetCurSel();
  m_settings.camera = item > 0 ? m_cameraNames[std::size_t(item)] : CZR_String();
  m_camera.StopCamera();
  m_camera.Show(item > 0 && m_camera.StartCamera(m_settings.camera));
  if (item > 0 && !m_camera.IsVisible()) ZR_MessageBoxById(Text::kCameraFails, m_settings.camera);
  m_pad.SetFocus();
}

bool MarkWizard::OnCommand(Code command) {
  m_pad.Stop();
  if (command == m_next.GetCode())
    OnOk();
  else if (command == m_previous.GetCode())
    OnPrevious();
  else if (command == m_print.GetCode())
    Print();
  else if (command == m_calibrate.GetCode())
    Leave(command);
  else if (command == m_cameras.GetCode())
    ChooseCamera();
  else
    return ControllerDialog::OnCommand(command);
  return true;
}

// Prints with the cutter's own marks. From now on the new print is what is cut.
void MarkWizard::Print() {
  m_preview.SetData({});  // the preview has the old marks
  m_session.printed.reset();
  const SheetPtr before = ZR_GetLastPrint(m_session.document);
  m_session.workspace.OnCommand(CommandCode::kPrint);
  if (ZR_GetLastPrint(m_session.document) != before) m_session.sheet = ZR_GetLastPrint(m_session.document);
  m_session.TakeSheet();
  ShowJobs();
  UpdateControlsFromData();
  if (!m_padBox.IsVisible()) ShowIntro();  // now its default button is Next
}

bool MarkWizard::UpdateDataFromControls() {
  if (!m_session.BuildJobs(m_session.jobs.plan.jobs)) return false;
  if (!m_session.jobs.GetJobs().empty()) return ZR_AgreesToJobs(m_session, true);
  ZR_TellOfNothingToCut(m_session);
  return false;
}

void MarkWizard::OnCancel() { Leave(Answer::kCancel); }

void MarkWizard::Leave(Code code) {
  Disconnect(HeadAtEnd::Home);
  EndDialog(code);
}

// Until the page is printed, Print is the default button, and then Next.
void MarkWizard::ShowIntro() {
  ShowPage("intro", Text::kNext, CZR_VyrnControlBladeMover::Plain);
  CZR_ControlButton& first = m_session.printed->AreOfPrint() ? m_next : m_print;
  first.MakeDefault();
  first.SetFocus();
}

void MarkWizard::ShowPage(std::string_view hint, TextId next, CZR_VyrnControlBladeMover::Mode pad) {
  const bool isIntro = pad == CZR_VyrnControlBladeMover::Plain;
  LoadHelpPage(hint);
  m_next.SetText(CZR_String(next));
  m_previous.Enable(!isIntro);
  m_next.MakeDefault();
  m_pad.SetPadMode(pad);
  m_pad.EnablePad(!isIntro);
  m_padBox.Show(!isIntro);
  m_pad.SetFocus();
}

bool MarkWizard::Correct(const Corners& measured) {
  const std::optional<RegMarkCorrection> correction = m_session.marks->CorrectPoint(measured);
  if (!correction) {
    ZR_MessageBoxById(Text::kMarksSpanNothing);
    return false;
  }
  if (!MayStretch(*correction, m_session.marks->rectangle)) return false;
  m_session.correction = *correction;
  m_session.measured = measured;
  return true;
}
