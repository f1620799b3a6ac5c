#include "cutting/dialogs/VyrnCutUI.h"

#include "core/Expects.h"
#include "core/MessageBox.h"
#include "core/settings/groups/GeneralSettings.h"
#include "core/text/SharedTexts.h"
#include "cutting/dialogs/CutQuestions.h"
#include "cutting/dialogs/DeviceMessages.h"
#include "cutting/models/VyrnCutterList.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/cut/PrintedSheet.h"
#include "print/PageMarks.h"
#include "ui/windows/VyrnProgressDialog.h"
#include "workspace/CommandCodes.h"
#include "workspace/VyrnWorkspaceUI.h"

namespace Text {
constexpr TextId kCutAgain{1196};
constexpr TextId kPlotFileSaved{1245};
constexpr TextId kCutDataSent{3081};
constexpr TextId kEnough{16012};
constexpr TextId kMayCutOn{16016};
constexpr TextId kMatByHand{21006};
constexpr TextId kNotWithThisCutter{27015};
constexpr TextId kChangedSincePrint{27016}, kPrintedForOther{27017}, kAsPrinted{27018}, kAsItIsNow{27019};
constexpr TextId kCutAnyway{27023}, kCancel{10027};
}  // namespace Text

CZR_VyrnCutUI::CZR_VyrnCutUI(CZR_VyrnWorkspaceUI& workspace, CZR_VyrnCutter& cutter)
    : m_session{workspace, *workspace.GetDocument(), cutter} {}

void CZR_VyrnCutUI::Start(CutRoad road) {
  if (road != CutRoad::Settings && !Prepare()) return;
  for (Next next = StartCut(road); next;) {
    const Code answer = ZR_CutDialogs().at(*next)(m_session);
    SaveCutter();
    next = AfterDialog(*next, answer);
  }
  if (m_session.device) m_session.device->Close();
  m_session.printed.reset();
  SaveCutter();
}

// Saves what the user has confirmed, in case the program crashes. If that fails, the program's end tries again.
void CZR_VyrnCutUI::SaveCutter() const {
  if (!m_session.printed) m_session.cutter.SavePrefs();  // the marks of a print are not the cutter's own
  ZR_StoreSettings();                                    // the program's settings have the chosen model
}

CutChoices CZR_VyrnCutUI::GetChoices() {
  m_session.jobs.KeepChoices();
  return {m_session.jobs.plan, m_session.jobs.onlySelected};
}

// Takes over all choices but the materials: each cutter keeps its own tools and their values.
void CZR_VyrnCutUI::Propose(CutChoices choices) {
  CutPlan& plan = m_session.jobs.plan;
  choices.plan.materials = std::move(plan.materials);
  plan = std::move(choices.plan);
  m_session.jobs.onlySelected = choices.onlySelected;
}

bool CZR_VyrnCutUI::Prepare() {
  if (!m_session.GetDevice()) {
    ZR_MessageBoxById(Text::kCannotDrive);
    return false;
  }
  CZR_VyrnPage& page = *m_session.document.GetCurrentPage();
  return m_session.Work([&] { m_session.jobs.PrepareFromDocument(page); });
}

// Prepares the session for that road, and gives its first dialog.
CZR_VyrnCutUI::Next CZR_VyrnCutUI::StartCut(CutRoad road) {
  CZR_VyrnCutter& cutter = m_session.cutter;
  m_session.correction = {};
  m_session.printed.reset();
  if (road == CutRoad::PrintAndCut)
    m_session.edit.FeedByOtherSide(false);  // the sheet goes in as it was printed
  else
    m_session.SetSheet(nullptr);  // the page is cut as it is now
  m_road = road;
  switch (road) {
    case CutRoad::Cut:
      if (Has(CutDialog::Engrave)) return CutDialog::Engrave;
      if (Has(CutDialog::Cut)) return CutDialog::Cut;
      return m_session.BuildJobs() && ZR_AgreesToJobs(m_session) ? OnCutDialogClosed(Answer::kOk) : std::nullopt;
    case CutRoad::PrintAndCut:
      return StartPrintAndCut();
    case CutRoad::LaserPass:
      if (!m_session.Work([&] { m_session.jobs.BuildSingleJob(cutter); })) return {};
      return OnCutDialogClosed(CutAnswer::kLaserPass);
    case CutRoad::Settings:
      return IfItHas(CutDialog::Settings);
    case CutRoad::Calibrate:
      return StartCalibrate();
  }
  return {};
}

// Settles with the user what was printed and whether its marks fit, and gives the dialog that finds the marks.
CZR_VyrnCutUI::Next CZR_VyrnCutUI::StartPrintAndCut() {
  CZR_VyrnCutter& cutter = m_session.cutter;
  if (!ZR_CanPrintAndCut(cutter)) {
    ZR_TellOfCutter(Text::kNotWithThisCutter);
    return {};
  }
  if (!m_isPrintConfirmed && !ConfirmPrint()) return {};
  if (!m_session.TakeSheet()) {  // there are no marks, as the page has no lines that they could go around
    CZR_VyrnPage& page = *m_session.document.GetCurrentPage();
    if (!ZR_HasOnlyPictures(page)) {
      ZR_TellOfNothingToCut(m_session);
      return {};
    }
    return ZR_OfferEdgesOfPictures(page) && Prepare() ? StartPrintAndCut() : Next();
  }
  if (!m_showedMarks) m_showedMarks = m_session.document.GetCutPlan().showsMarks;
  ShowMarks(true);
  if (!std::exchange(m_isPrintConfirmed, true)) {
    const AboutMarks answer = AskAboutMarks();
    m_isLeft = answer == AboutMarks::Stop;
    if (m_isLeft) return {};
    if (answer == AboutMarks::Moved) return Prepare() ? StartPrintAndCut() : Next();
  }
  if (!m_session.BuildJobs(m_session.jobs.plan.jobs) || !ZR_AgreesToJobs(m_session, true)) return {};
  return IfItHas(cutter.GetSettings().GetMarkKind() == MarkKind::ByCutter ? CutDialog::PrintCutMarks
                                                                          : CutDialog::PrintCut);
}

// Marks that are shown stay on the mat: a user who goes back to the design sees where they need room, and the next
// print or export has them. If they fit, they are hidden again when the user cancels before anything is printed.
void CZR_VyrnCutUI::ShowMarks(bool areShown) {
  for (CutPlan* const plan : {&m_session.document.GetCutPlan(), &m_session.jobs.plan}) plan->showsMarks = areShown;
  m_session.workspace.Changed(Change::Settings);
}

// Asks what to cut if the page has changed since its print, or was printed for another cutter. False: cancelled.
bool CZR_VyrnCutUI::ConfirmPrint() {
  SheetPtr& sheet = m_session.sheet;
  const SincePrint since =
      sheet ? ZR_CompareWithPrint(*sheet, *m_session.document.GetCurrentPage(), m_session.cutter) : SincePrint::Same;
  if (since == SincePrint::Same) return true;
  CZR_MessageBox question{.flags = ZR_MB_YESNO | ZR_MB_ICONWARNING | ZR_MB_RETURNCANCELS,
                          .title = CZR_String(Text::kProduct)};
  if (since == SincePrint::ForOther) {
    question.text = ZR_FormatText(CZR_String(Text::kPrintedForOther), sheet->cutter);
    question.ok = CZR_String(Text::kCutAnyway);
    question.no = CZR_String(Text::kCancel);
    return question.Show() == Answer::kOk;
  }
  question.flags = ZR_MB_YESNOCANCEL | ZR_MB_ICONINFO;
  question.text = CZR_String(Text::kChangedSincePrint);
  question.ok = CZR_String(Text::kAsPrinted);
  question.no = CZR_String(Text::kAsItIsNow);
  const Code answer = question.Show();
  if (answer == Answer::kNo) {
    auto marksOnly = std::make_shared<PrintedSheet>(*sheet);
    marksOnly->page.reset();
    sheet = std::move(marksOnly);
  }
  return answer == Answer::kOk || answer == Answer::kNo;
}

// Nobody is asked again about marks that are printed already. Marks past the material are refused by the wizard.
AboutMarks CZR_VyrnCutUI::AskAboutMarks() const {
  if (m_session.printed->AreOfPrint() || m_session.marks->error != MarkError::None) return AboutMarks::GoOn;
  return ZR_AskAboutMarks(*m_session.marks, ZR_GetRoomForMarks(m_session.document), m_session.workspace);
}

CZR_VyrnCutUI::Next CZR_VyrnCutUI::IfItHas(CutDialog dialog) const {
  if (Has(dialog)) return dialog;
  ZR_TellOfCutter(Text::kNotWithThisCutter);
  return std::nullopt;
}

CZR_VyrnCutUI::Next CZR_VyrnCutUI::StartCalibrate() const {
  if (m_session.cutter.GetSettings().GetMarkKind() != MarkKind::None) return IfItHas(CutDialog::CalibrateEdit);
  ZR_TellOfCutter(Text::kNotWithThisCutter);
  return std::nullopt;
}

CZR_VyrnCutUI::Next CZR_VyrnCutUI::AfterDialog(CutDialog dialog, Code answer) {
  const auto goOn = [this](CutRoad road) {  // a dialog that was opened by itself leads to no cut
    return m_road == CutRoad::Cut || m_road == CutRoad::PrintAndCut ? StartCut(road) : std::nullopt;
  };
  switch (dialog) {
    case CutDialog::Cut:
    case CutDialog::Engrave:
      return OnCutDialogClosed(answer);
    case CutDialog::PrintCut:
    case CutDialog::PrintCutMarks:
      return OnPrintCutDialogClosed(answer);
    case CutDialog::CalibrateEdit:
      return goOn(m_road);
    case CutDialog::Settings:
      m_session.workspace.Changed(Change::Settings);
      return std::nullopt;
    default:
      return goOn(CutRoad::Cut);
  }
}

// Does what the user has closed the cut's window for.
CZR_VyrnCutUI::Next CZR_VyrnCutUI::OnCutDialogClosed(Code answer) {
  static constexpr std::pair<Code, CutDialog> kOthers[] = {
      {CutAnswer::kTestCut, CutDialog::TestCut},
      {CutAnswer::kReplaceTool, CutDialog::ReplaceTool},
      {CutAnswer::kCalibrate, CutDialog::CalibrateEdit},
      {CutAnswer::kSetOrigin, CutDialog::SetOrigin},
  };
  CZR_Path& file = m_session.jobs.savePath;
  if (answer != CutAnswer::kSave) file = {};
  for (const auto& [asked, dialog] : kOthers) {
    if (answer == asked) return Has(dialog) ? dialog : CutDialog::Cut;
  }
  if (answer == CutAnswer::kPrintAndCut) {
    m_sheet = 1;
    const Next next = StartCut(CutRoad::PrintAndCut);
    return next || m_isLeft ? next : StartCut(CutRoad::Cut);  // after Cancel, the cut's window opens again
  }
  if (answer != Answer::kOk && answer != CutAnswer::kSave && answer != CutAnswer::kLaserPass) return {};
  if (!m_session.GetDevice()) {
    ZR_MessageBoxById(Text::kCannotDrive);
    return {};
  }
  if (answer == CutAnswer::kSave && file.IsEmpty()) return CutDialog::Cut;
  return Send(answer == CutAnswer::kLaserPass ? CutRoad::LaserPass : CutRoad::Cut);
}

CZR_VyrnCutUI::Next CZR_VyrnCutUI::OnPrintCutDialogClosed(Code answer) {
  if (answer == Answer::kOk || answer == CutAnswer::kNextSheet) return Send(CutRoad::PrintAndCut);
  if (answer == CutAnswer::kLaserPass) return Send(CutRoad::LaserPass);
  m_session.printed.reset();  // the cutter has its own marks again, as calibrating saves its settings
  const bool fit = m_session.marks->error == MarkError::None;
  if (answer != CutAnswer::kCalibrate && fit && !m_session.sheet) ShowMarks(*m_showedMarks);
  return answer == CutAnswer::kCalibrate ? IfItHas(CutDialog::CalibrateEdit) : std::nullopt;
}

// Sends the jobs. The tool values that prompts have changed between them are put back.
CZR_VyrnCutUI::Next CZR_VyrnCutUI::Send(CutRoad road) {
  const CZR_VyrnPage& page = *m_session.document.GetCurrentPage();
  if (!m_session.Work([&] { m_session.jobs.BuildJobsForPage(page, FollowsMarks()); })) return {};
  if (m_session.jobs.GetJobs().empty()) {
    ZR_TellOfNothingToCut(m_session);
    return {};
  }
  CZR_VyrnCutterSettings& settings = m_session.cutter.GetSettings();
  m_confirmed = settings;
  const Outcome outcome = SendJobs(road);
  settings.TakeCutValues(*m_confirmed);
  return FindNext(road, outcome);
}

// The dialog that opens after the jobs.
CZR_VyrnCutUI::Next CZR_VyrnCutUI::FindNext(CutRoad road, Outcome outcome) {
  // The window opens again with its choices, so that the user can try another port, for example.
  if (outcome == Outcome::NotReached && m_road == CutRoad::Cut) {
    for (const CutDialog dialog : {CutDialog::Cut, CutDialog::Engrave}) {
      if (Has(dialog)) return dialog;
    }
  }
  if (outcome != Outcome::Sent) return outcome == Outcome::StartOver ? StartCut(m_road) : std::nullopt;
  if (road == CutRoad::LaserPass) {  // the job was only shown: now the user may cut it
    m_session.wasShownByLaser = true;
    if (m_road == CutRoad::PrintAndCut) return StartCut(m_road);
    // The window opens again where the user may now move the job. One that lies as on the mat has always ended here.
    const bool mayMoveJob = m_session.jobs.GetCutMode(m_session.cutter) != CutMode::Wysiwyg;
    if (mayMoveJob && Has(CutDialog::Cut)) return StartCut(CutRoad::Cut);
    return std::nullopt;
  }
  // Each printed sheet is a cut of its own, unless the cutter itself goes on with the next one.
  const ModelTraits& traits = m_session.cutter.GetSettings().GetTraits();
  const bool comesAgain = road == CutRoad::PrintAndCut && traits.printsSheets && !traits.repeatsSheets;
  if (comesAgain && m_sheet++ < m_session.jobs.pages) return StartCut(road);
  return std::nullopt;
}

// The saved files: of several, the first with its folder, and the last.
static CZR_String NameFiles(const CZR_VyrnCutJobList& jobs) {
  const std::size_t count = jobs.GetJobs().size();
  const CZR_String first = jobs.GetJobFile(0).GetPath();
  if (count < 2) return first;
  return first + (count > 2 ? "\n…\n" : "\n") + jobs.GetJobFile(count - 1).GetFilename();
}

// Sends the job, and again as often as the user wants it.
CZR_VyrnCutUI::Outcome CZR_VyrnCutUI::SendJobUntilEnough(CutRoad road) {
  while (true) {
    if (!Saves()) Keep(JobEvent::Sending, road);
    const Outcome outcome = SendJob(road);
    if (outcome != Outcome::NotReached) Keep(JobEvent::Reached, road);
    m_hasSent = m_hasSent || outcome == Outcome::Sent;
    if (outcome != Outcome::Sent || Saves() || !TellOfSentJob(road)) return outcome;
  }
}

// True: the next job is cut from the same sheet, which must stay in place.
bool CZR_VyrnCutUI::KeepsSheet(CutRoad road) const {
  const std::span<const CZR_VyrnCutJob> jobs = m_session.jobs.GetJobs();
  const std::size_t next = m_session.job + 1;
  return next < jobs.size() && (road == CutRoad::PrintAndCut || jobs[m_session.job].SharesSheet(jobs[next]));
}

Code CZR_VyrnCutUI::AskForJob() {
  m_session.isFollowing = m_hasSent && !m_hasSeenEnd;
  const Code answer = ZR_CutDialogs().at(CutDialog::NextJob)(m_session);
  if (answer == CutAnswer::kCutJob) KeepColorTools();
  return answer;
}

// Sends the jobs in turn. If one fails after others, the user is asked about that one again, and the others are done.
// What this changes in the settings, Send puts back.
CZR_VyrnCutUI::Outcome CZR_VyrnCutUI::SendJobs(CutRoad road) {
  const CZR_VyrnCutJobList& jobs = m_session.jobs;
  CZR_VyrnCutterSettings& settings = m_session.cutter.GetSettings();
  const AfterCut afterCut = settings.afterCut;
  m_hasSent = m_isSheetInPlace = false;
  for (m_session.job = 0; m_session.job < jobs.GetJobs().size();) {
    settings.SelectTool(jobs.GetJobs()[m_session.job].tool);
    const bool keepsSheet = KeepsSheet(road);
    // A sheet that the next job needs, too, is not fed out.
    settings.afterCut = keepsSheet && afterCut != AfterCut::Nothing ? AfterCut::Rewind : afterCut;
    const bool isAskedFor = !Saves() && StopsBeforeJob(road) && Has(CutDialog::NextJob);
    const Code answer = isAskedFor ? AskForJob() : CutAnswer::kCutJob;
    if (answer == CutAnswer::kStop && m_hasSent) return Outcome::Stopped;
    if (answer == CutAnswer::kStop) {
      Keep(JobEvent::Unsent, road);
      return Outcome::NotReached;
    }
    if (answer != CutAnswer::kCutJob) {
      ++m_session.job;
      continue;
    }
    const Outcome outcome = SendJobUntilEnough(road);
    if (outcome == Outcome::Sent) {
      m_isSheetInPlace = keepsSheet;
      ++m_session.job;
      continue;
    }
    const bool hasFailed = outcome == Outcome::Lost || outcome == Outcome::NotReached;
    const bool asksAgain = hasFailed && isAskedFor && m_hasSent;
    if (!asksAgain) return m_hasSent && outcome == Outcome::NotReached ? Outcome::Stopped : outcome;
  }
  if (!m_hasSent) Keep(JobEvent::Unsent, road);  // all were skipped
  if (Saves()) ZR_TellOfCutter(Text::kPlotFileSaved, NameFiles(jobs));
  return Outcome::Sent;
}

// True: the user must put in a pen or a blade (also the blade again after a pen), or can choose among several jobs.
bool CZR_VyrnCutUI::StopsBeforeJob(CutRoad road) const {
  const std::span<const CZR_VyrnCutJob> jobs = m_session.jobs.GetJobs();
  const CZR_VyrnCutJob& next = jobs[m_session.job];
  const auto hasPen = [](const CZR_VyrnCutJob& job) { return job.pen != nullptr; };
  return std::ranges::any_of(jobs.first(m_session.job + 1), hasPen) ||
         (road != CutRoad::LaserPass && (next.waitsForUser || next.tools[0].promptsForBlade)) ||
         m_session.jobs.CountJobStops() >= 2;
}

// Saves the choices for a job. A laser's pass only shows where the job will lie, and saves nothing.
//
//         | copy for recovery | project and cutter | seams of tiles, and what new projects begin with
// Sending | yes               |                    |
// Unsent  |                   | yes                |
// Reached |                   | yes                | yes
void CZR_VyrnCutUI::Keep(JobEvent event, CutRoad road) {
  if (road == CutRoad::LaserPass) return;
  CZR_VyrnCutJobList& jobs = m_session.jobs;
  CutPlan before = jobs.plan;
  jobs.KeepChoices();
  jobs.KeepToolsOfLayers(m_session.cutter, *m_confirmed);
  if (!FollowsMarks()) jobs.KeepMirror(m_session.cutter);  // a printed sheet lies where its marks are found
  if (event == JobEvent::Sending) {
    m_session.edit.NoteForRecovery(*m_confirmed);
    jobs.plan = std::move(before);
    return;
  }
  const bool isReached = event == JobEvent::Reached;
  m_session.edit.Commit(*m_confirmed, isReached ? CutEdit::Sent::Job : CutEdit::Sent::Nothing);
  if (isReached) m_session.device->KeepPlan(jobs.plan);
}

// The color keeps the tools that were chosen for its job: the next sheet needs them again.
void CZR_VyrnCutUI::KeepColorTools() {
  ZR_EXPECTS(m_session.job < m_session.jobs.GetJobs().size());
  const CZR_VyrnCutJob& job = m_session.jobs.GetJobs()[m_session.job];
  if (!job.isColorJob || job.isMaterialJob) return;
  for (const auto& tool : std::span(job.tools).first(job.hasTwoTools ? 2 : 1))
    ZR_GiveTool(m_session.jobs.colorGroups.groups[job.colorGroup], m_session.cutter, tool);
}

// Tells the user why the job was not sent or saved.
CZR_VyrnCutUI::Outcome CZR_VyrnCutUI::TellOfFailure() const {
  const long error = m_session.device->GetError();
  const PortProblem& problem = m_session.device->GetPortProblem();
  if (error == DeviceError::Cancelled && !Saves())
    ZR_TellOfCutter(Text::kMayCutOn);
  else
    ZR_ReportDeviceError(error ? error : DeviceError::CannotStart, problem);
  const bool isUnreached = error == DeviceError::NotFound && problem.reason != PortProblem::Broken;
  if (isUnreached || Saves()) return Outcome::NotReached;  // a job that was not saved whole leaves no file
  const bool isCancelled = error == DeviceError::Cancelled || error == DeviceError::CancelledWithin;
  return isCancelled ? Outcome::Stopped : Outcome::Lost;
}

// Sends the job. If the cutter asks for its mat, the user can load it, and the job is sent again.
CZR_VyrnCutUI::Outcome CZR_VyrnCutUI::SendJob(CutRoad road) {
  CZR_VyrnDevice& device = *m_session.GetDevice();
  while (!RunDeviceJob(road)) {
    if (device.GetError() != DeviceError::AsksForMat) return TellOfFailure();
    const Code answer = ZR_AskAboutMat();
    if (answer == Answer::kNo) {
      ZR_RunJob(CZR_String(Text::kLoadMat), [&](CZR_VyrnProgress& progress) { return device.LoadMat(progress); });
      return Outcome::StartOver;
    }
    if (answer != Answer::kOk) {
      ZR_ReportDeviceError(DeviceError::Cancelled);
      return Outcome::Stopped;
    }
    device.SetMatLoaded(true);
  }
  return Outcome::Sent;
}

bool CZR_VyrnCutUI::FollowsMarks() const { return m_road == CutRoad::PrintAndCut || (m_session.savesMarks && Saves()); }

bool CZR_VyrnCutUI::RunDeviceJob(CutRoad road) {
  const CZR_VyrnCutJobList& jobs = m_session.jobs;
  const CutRequest request{.document = m_session.document,
                           .jobs = jobs,
                           .job = m_session.job,
                           .file = Saves() ? std::optional(jobs.GetJobFile(m_session.job)) : std::nullopt,
                           .marks = FollowsMarks() ? &*m_session.marks : nullptr,
                           .correction = m_session.correction,
                           .onlyShows = road == CutRoad::LaserPass,
                           .mayMirror = !FollowsMarks(),
                           .continuesSheet = m_isSheetInPlace};
  CZR_VyrnProgressDialog window(m_session.cutter.GetCompanyName());
  window.SetCanCancel(true);  // the only way out if the cutter stops taking data
  bool isSent = false;
  ZR_RunJob(window, [&](CZR_VyrnProgress& progress) {
    isSent = m_session.device->CutJob(request, progress);
    return isSent;
  });
  m_hasSeenEnd = window.IsDoneRequested() || window.IsRewindRequested();
  return isSent;
}

// Tells the user that the job was sent. True: it is to be sent once more.
bool CZR_VyrnCutUI::TellOfSentJob(CutRoad road) const {
  const ModelTraits& traits = m_session.cutter.GetTraits();
  const bool isOneOfSeveral = m_session.jobs.CountJobStops() >= 2;
  if (road == CutRoad::PrintAndCut && traits.offersNextSheet && !isOneOfSeveral) {
    return CZR_MessageBox{.flags = ZR_MB_YESNO | ZR_MB_ICONINFO,
                          .title = CZR_String(Text::kCutter),
                          .text = CZR_String(Text::kCutDataSent),
                          .ok = CZR_String(Text::kCutAgain),
                          .no = CZR_String(Text::kEnough)}
               .Show() == Answer::kOk;
  }
  const bool isAskedOn =  // the next job's prompt says that this one was sent
      isOneOfSeveral && m_session.job + 1 < m_session.jobs.GetJobs().size() && Has(CutDialog::NextJob);
  const bool isQuiet = road == CutRoad::LaserPass || m_hasSeenEnd || isAskedOn || (isOneOfSeveral && traits.IsEclips());
  if (!isQuiet && ZR_Settings<GeneralSettings>().show_cut_data_sent_window) ZR_TellOfCutter(Text::kCutDataSent);
  return false;
}

// Gives the command for another cutter, if the user has chosen one in the window.
static Code CutWithCurrent(CZR_VyrnWorkspaceUI& workspace, CutRoad road, std::optional<CutChoices>& choices) {
  CZR_VyrnCutUI cut(workspace, *ZR_UserCutters().GetCurrent());
  if (choices) cut.Propose(*std::move(choices));
  cut.Start(road);
  if (cut.GetOtherCutter() != 0) choices = cut.GetChoices();
  return cut.GetOtherCutter();
}

void ZR_StartCut(CZR_VyrnWorkspaceUI& workspace, CutRoad road) {
  if (!ZR_UserCutters().GetCurrent())
    workspace.OnCommand(CommandCode::kAskForCutter);  // asks which cutter the user has
  std::optional<CutChoices> choices;
  for (bool hasOther = true; hasOther && ZR_UserCutters().GetCurrent();) {
    const Code other = CutWithCurrent(workspace, road, choices);
    hasOther = other != 0 && workspace.OnCommand(other);
    workspace.Changed(Change::Settings);  // what was not confirmed has been put back
  }
}

void ZR_MoveMat(CZR_VyrnWorkspaceUI& workspace, MatTask task) {
  CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
  if (!cutter) {
    workspace.OnCommand(CommandCode::kManageCutters);
    return;
  }
  const std::unique_ptr<CZR_VyrnDevice> device = ZR_CreateDevice(*cutter);
  if (!device || !device->MovesMat()) return ZR_TellOfCutter(Text::kMatByHand);
  ZR_RunJob(CZR_String(Text::kMovingMat), [&](CZR_VyrnProgress& progress) {
    return task == MatTask::FeedOut ? device->FeedOutMat(progress) : device->LoadMat(progress);
  });
  ZR_ReportDeviceError(device->GetError(), device->GetPortProblem());
}
