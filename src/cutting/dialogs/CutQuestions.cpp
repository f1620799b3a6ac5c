#include "cutting/dialogs/CutQuestions.h"

#include "core/MessageBox.h"
#include "core/text/SharedTexts.h"
#include "cutting/dialogs/CutSession.h"
#include "cutting/dialogs/DeviceMessages.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"
#include "document/verbs/Arrange.h"
#include "geometry/Boxes.h"
#include "geometry/PageUnits.h"

namespace Text {
constexpr TextId kLeftOut{31202}, kNothingSelected{16014};
}

namespace {

// Each of its buttons ends it.
class Question : public CZR_Dialog {
  bool OnCommand(Code command) override { return EndDialog(command), true; }
};

// Those that go into tiles were not cropped before.
bool IsTileCutOpen(const CutSession& session) {
  constexpr double kRounding = 0.1;
  const DocumentMat& mat = session.document.GetMat();
  const CZR_DoubleRect reach = ZR_ScaledBox(ZR_GetOrientedUsableArea(mat), kUnitsPerInch);
  const bool takesAll = !session.jobs.TakesSelectionOnly(session.cutter);
  return std::ranges::any_of(session.jobs.colorGroups.CollectSelectedObjects(), [&](const CZR_VyrnObject* object) {
    const CZR_DoubleRect box = object->GetBounds();
    return (takesAll || object->IsSelected()) && reach.Overlaps(box) && !ZR_Inset(reach, -kRounding).Contains(box);
  });
}

// Another one after each change that matters to these questions.
CZR_String NameDrawing(const CutSession& session) {
  const CZR_DoubleRect reach = ZR_GetOrientedUsableArea(session.document.GetMat());
  std::string text = ZR_FormatText("%.2f %.2f ", reach.Width(), reach.Height());
  for (const CZR_VyrnObject* const object : session.jobs.colorGroups.CollectSelectedObjects()) {
    const CZR_DoubleRect box = object->GetBounds();
    text += ZR_FormatText("%d %.1f %.1f %.1f %.1f ", object->GetTool().value, box.left, box.top, box.right, box.bottom);
  }
  return std::to_string(std::hash<std::string>()(text));
}

// What was agreed to is asked again once the drawing has changed.
bool Confirm(CutSession& session, const char* name, TextId question) {
  std::map<CZR_String, CZR_String>& answers = session.jobs.plan.answers;
  const CZR_String drawing = NameDrawing(session);
  if (const auto found = answers.find(name); found != answers.end() && found->second == drawing) return true;
  const CZR_MessageBox box{ZR_MB_YESNO | ZR_MB_ICONWARNING, CZR_String(Text::kProduct), CZR_String(question)};
  if (box.Show() != "ok  "_code) return false;
  answers[name] = drawing;
  return true;
}

}  // namespace

Code ZR_WarnMatOriginNotSet() { return Question().DoModal("CZRNS_VyrnWarningMatOriginNotSetWindowController"); }

bool ZR_AgreesToOpenCut(CutSession& session, bool isPrinted) {
  const bool isCutOpen = session.jobs.IsCutOpen(session.cutter) || (isPrinted && IsTileCutOpen(session));
  return !isCutOpen || Confirm(session, "open", Text::kBeyondReach);
}

bool ZR_AgreesToLeaveLinesOut(CutSession& session) {
  return !session.jobs.LeavesLinesOut(session.cutter) || Confirm(session, "lines", Text::kLeftOut);
}

void ZR_TellOfNothingToCut(const CutSession& session) {
  if (!session.jobs.TakesSelectionOnly(session.cutter) ||
      session.document.GetCurrentPage()->GetSelection().CountObjects() > 0)
    return ZR_ReportDeviceError(DeviceError::NothingToCut);
  ZR_MessageBoxById(Text::kNothingSelected);
}

Code ZR_AskToRepeatCut() {
  return Question().DoModal("CZRNS_VyrnCutRepeatWindowController") == "bRep"_code ? "bRep"_code : "ok  "_code;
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
  if (refreshes) SetCanPause(false), SetStatus({});
  UpdateControlsFromData();
  (refreshes ? m_OnRefresh : m_OnCut).Fire(*this);
  return true;
}
