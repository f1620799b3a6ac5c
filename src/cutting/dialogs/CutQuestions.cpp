#include "cutting/dialogs/CutQuestions.h"

#include "core/MessageBox.h"
#include "core/text/SharedTexts.h"
#include "core/threads/MainQueue.h"
#include "cutting/dialogs/CutSession.h"
#include "cutting/dialogs/DeviceMessages.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/VyrnObject.h"
#include "document/undo/EditScope.h"
#include "pathops/PictureEdges.h"
#include "workspace/DoubtsDialog.h"
#include "workspace/VyrnWorkspaceUI.h"

namespace Text {
constexpr TextId kNothingSelected{16014}, kNothingTicked{31228}, kOnlyPictures{31229}, kAllDrawn{31286}, kAllCut{31252};
constexpr TextId kPicturesHaveNoLine{31230}, kCutAlongEdges{31231}, kCancel{10027};
}  // namespace Text

namespace {

constexpr Code kRepeat = "bRep"_code;

// A window that each of its buttons closes.
class Question : public CZR_Dialog {
  bool OnCommand(Code command) override {
    EndDialog(command);
    return true;
  }
};

}  // namespace

Code ZR_WarnMatOriginNotSet() { return Question().DoModal("CZRNS_VyrnWarningMatOriginNotSetWindowController"); }

// The command that mends the drawing runs once all windows of the cut are closed, as it changes the page.
static std::function<void(Code)> MendAfter(const CutSession& session) {
  return [&workspace = session.workspace](Code command) {
    ZR_PostToMain([&workspace, command] { ZR_CloseModals([&workspace, command] { workspace.OnCommand(command); }); });
  };
}

void ZR_TakeChoices(CutSession& session) {
  const bool isOther = session.Regroup([&session] { return session.jobs.TakeAnswers(session.cutter); });
  if (isOther && session.showJobs) session.showJobs();
}

static void Switch(CutSession& session, bool (*isOn)(const CutPlan&), void (*set)(CutPlan&, bool)) {
  set(session.jobs.plan, !isOn(session.jobs.plan));
  ZR_TakeChoices(session);
}

void ZR_SwitchFolds(CutSession& session) {
  ZR_SetPerforatesFolds(session.jobs.plan, session.jobs.CountFoldsInDashes() == 0);
  ZR_TakeChoices(session);
}
void ZR_SwitchStripes(CutSession& session) { Switch(session, ZR_CutsStripes, ZR_SetCutsStripes); }
void ZR_SwitchHoles(CutSession& session) { Switch(session, ZR_PrintsHoles, ZR_SetPrintsHoles); }
void ZR_SwitchPrintedFolds(CutSession& session) { Switch(session, ZR_CutsPrintedFolds, ZR_SetCutsPrintedFolds); }
void ZR_SwitchPrintedLines(CutSession& session) { Switch(session, ZR_CutsPrintedLines, ZR_SetCutsPrintedLines); }
void ZR_SwitchParts(CutSession& session) { Switch(session, ZR_JoinsParts, ZR_SetJoinsParts); }

void ZR_SwitchInside(CutSession& session) {
  CutPlan& plan = session.jobs.plan;
  ZR_SetCutsOnlyOutside(plan, !ZR_CutsOnlyOutside(plan));
  if (session.showJobs) session.showJobs();
}

void ZR_SwitchFeedSide(CutSession& session) {
  ZR_SetFeedSide(session.jobs.plan, session.edit.IsFedByOtherSide() ? FeedSide::AsOnMat : FeedSide::Other);
  if (session.showJobs) session.showJobs();
}

void ZR_SwitchColorJobs(CutSession& session) {
  bool& byColor = session.jobs.plan.jobs.byColor;
  byColor = !byColor;
  if (session.showJobs) session.showJobs();
}

// Keeps the choices for the next cut, as the user leaves this one to mend the drawing.
static void HoldBack(CutSession& session) {
  CutPlan before = session.jobs.plan;
  session.jobs.KeepChoices();
  session.jobs.KeepToolsOfLayers(session.cutter, session.cutter.GetSettings());
  session.edit.HoldBack(session.cutter.GetSettings());
  session.jobs.plan = std::move(before);
}

bool ZR_AgreesToJobs(CutSession& session, bool isPrinted, std::vector<Doubt> more) {
  std::ranges::move(ZR_FindDoubts(session, isPrinted), std::back_inserter(more));
  if (!ZR_SettleDoubts(std::move(more), session.jobs.plan.answers, MendAfter(session))) {
    if (!isPrinted) HoldBack(session);
    return false;
  }
  ZR_TakeChoices(session);
  return true;
}

bool ZR_HasOnlyPictures(const CZR_VyrnPage& page) {
  std::size_t pictures = 0, others = 0;
  page.GetRoot().Walk([&](const CZR_VyrnObject& object) {
    if (object.IsGroup()) return;
    if (object.GetKind() == ObjectKind::Image)
      ++pictures;
    else
      ++others;
  });
  return pictures > 0 && others == 0;
}

TextId ZR_SayWhyNothing(const CutSession& session) {
  const CZR_VyrnCutJobList& jobs = session.jobs;
  const CZR_VyrnPage& page = *session.document.GetCurrentPage();
  const auto isDrawn = [](const CZR_VyrnObject* each) { return each->GetCutDrawType().value == CutDrawType::Draw; };
  // A pen leaves out what is to be cut. Only jobs by material take all that is ticked, whatever their tool does.
  const auto isLeftByPen = [&](const CZR_VyrnObject* each) {
    const CZR_VyrnCutterSettings& settings = session.cutter.GetSettings();
    const CZR_VyrnCutterSettingsToolData& tool = settings.GetTool(settings.ToSlot(each->GetTool().value));
    return !jobs.plan.jobs.byMaterial && tool.Draws() && !tool.takesAllLines && !isDrawn(each);
  };
  const auto isLeftOut = [](const auto& group) { return !group.selected; };
  if (jobs.TakesSelectionOnly(session.cutter) && page.GetSelection().CountObjects() == 0) return Text::kNothingSelected;
  const CutObjects ticked = jobs.colorGroups.CollectSelectedObjects();
  if (!ticked.empty() && !session.cutter.GetBrand().IsLaser()) {  // a laser goes by its pens, not by "cut" and "draw"
    if (std::ranges::all_of(ticked, isDrawn)) return Text::kAllDrawn;
    if (std::ranges::all_of(ticked, isLeftByPen)) return Text::kAllCut;
  }
  if (std::ranges::any_of(jobs.colorGroups.groups, isLeftOut) ||
      std::ranges::any_of(jobs.materialGroups.groups, isLeftOut))
    return Text::kNothingTicked;
  return ZR_HasOnlyPictures(page) ? Text::kOnlyPictures : Text::kNothingToCut;
}

void ZR_TellOfNothingToCut(const CutSession& session) { ZR_MessageBoxById(ZR_SayWhyNothing(session)); }

bool ZR_OfferEdgesOfPictures(CZR_VyrnPage& page) {
  const CZR_MessageBox question{.flags = ZR_MB_YESNO | ZR_MB_ICONINFO,
                                .title = CZR_String(Text::kProduct),
                                .text = CZR_String(Text::kPicturesHaveNoLine),
                                .ok = CZR_String(Text::kCutAlongEdges),
                                .no = CZR_String(Text::kCancel)};
  if (question.Show() != Answer::kOk) return false;
  CutObjects pictures;
  ZR_CollectVisibleImages(page.GetRoot(), pictures);
  EditScope edit(page.GetDocument(), CZR_String(Text::kCutAlongEdges), Recording::Page);
  ZR_CutAlongEdges(pictures);
  return edit.Commit();
}

Code ZR_AskToRepeatCut() {
  return Question().DoModal("CZRNS_VyrnCutRepeatWindowController") == kRepeat ? kRepeat : Answer::kOk;
}

CZR_VyrnProgressCricutDialog::CZR_VyrnProgressCricutDialog(std::string_view title)
    : CZR_VyrnProgressDialog(title, "CZRNS_VyrnProgressCricutWindowController") {
  SetCanCancel(true);
  SetCanPause(false);
}

void CZR_VyrnProgressCricutDialog::ShowMachine(const Machine& machine) {
  {
    const std::lock_guard lock(m_machineMutex);
    m_machine = machine;
  }
  UpdateSoon();
}

void CZR_VyrnProgressCricutDialog::InitControls() {
  CZR_VyrnProgressDialog::InitControls();
  AttachControls({{"sMat"_code, &m_values[0]},
                  {"sCrt"_code, &m_values[1]},
                  {"sFrm"_code, &m_values[2]},
                  {"sMtk"_code, &m_labels[0]},
                  {"sCtk"_code, &m_labels[1]},
                  {"sFrk"_code, &m_labels[2]},
                  {"bRef"_code, &m_refresh},
                  {"bCut"_code, &m_cut}});
}

void CZR_VyrnProgressCricutDialog::UpdateControlsFromData() {
  CZR_VyrnProgressDialog::UpdateControlsFromData();
  const std::lock_guard lock(m_machineMutex);
  for (std::size_t i = 0; const CZR_String& text : {m_machine.mat, m_machine.cartridge, m_machine.firmware}) {
    m_values[i].SetText(text);
    m_labels[i++].Show(!text.empty());
  }
  m_refresh.Enable(m_machine.canRefresh && CanCancel());
  m_cut.Enable(m_machine.canCut && CanCancel());
}

bool CZR_VyrnProgressCricutDialog::OnCommand(Code command) {
  const bool refreshes = command == m_refresh.GetCode();
  if (!refreshes && command != m_cut.GetCode()) return CZR_VyrnProgressDialog::OnCommand(command);
  {
    const std::lock_guard lock(m_machineMutex);
    if (refreshes) m_machine = {};
    m_machine.canCut = m_machine.canRefresh = false;
  }
  if (refreshes) {  // no cut has begun: the window is again as it opened, and asks the machine anew
    SetCanPause(false);
    SetStatus({});
  }
  UpdateControlsFromData();
  if (refreshes)
    m_OnRefresh.Fire(*this);
  else
    m_OnCut.Fire(*this);
  return true;
}
