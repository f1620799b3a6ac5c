#include "cutting/dialogs/cut/VyrnCutSettings2Dialog.h"

#include <set>

#include "core/MessageBox.h"
#include "core/settings/SetupFiles.h"
#include "core/threads/MainQueue.h"
#include "cutting/dialogs/CutQuestions.h"
#include "cutting/dialogs/DeviceMessages.h"
#include "cutting/dialogs/DeviceTalk.h"
#include "cutting/dialogs/VyrnCutterSaveCutDialog.h"
#include "cutting/dialogs/layout/VyrnCutPathSorterDialog.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "geometry/PageUnits.h"
#include "ui/RefuseValue.h"
#include "workspace/DisplayUnit.h"

namespace Text {
constexpr TextId kCopiesTooWide{3231}, kAreaTestTitle{3233}, kAreaTest{3234};
}

namespace {

constexpr Code kCut = "bCut"_code, kChooseOrder = "bPrv"_code, kLoadMat = "bLod"_code, kUnloadMat = "bUod"_code,
               kTarget = "bTgt"_code;

constexpr double kWidestCopies = 1000;  // inches

// KOV's own edition of the program leaves out the page for copies for desktop cutters.
bool HasFewPages(const CZR_VyrnCutter& cutter) {
  return ZR_GetInstallerSetup().bundle == InstallerBundle::Kov && cutter.GetTraits().isSimplified;
}

}  // namespace

CZR_VyrnCutSettings2Dialog::CZR_VyrnCutSettings2Dialog(CutSession& session, Form form)
    : m_session(session),
      m_form(form),
      m_general(session, form == Classic),
      m_preview(session.cutter, session.document, ZR_GetDisplayUnit(session.workspace)) {
  if (session.cutter.GetTraits().IsEclips()) m_eclips.emplace(session);
}

Code CZR_VyrnCutSettings2Dialog::Run() {
  m_session.showJobs = [this] { ShowGroups(); };
  const Code answer = DoModal("CZRNS_VyrnCutSettingsWindowController");
  m_session.showJobs = nullptr;
  return answer;
}

void CZR_VyrnCutSettings2Dialog::InitControls() {
  AttachControls({{"tbCt"_code, &m_tabs},
                  {"uPrv"_code, &m_preview},
                  {"uDir"_code, &m_pad},
                  {kTarget, &m_target},
                  {"sJob"_code, &m_outlook}});
  CutPlan& plan = m_session.jobs.plan;
  const auto take = [this] { ZR_TakeChoices(m_session); };
  AddCheck("cSee"_code, plan.asSeen, take);
  AddCheck("cPrn"_code, plan.isPrinted, take);
  AddCheck("cEdg"_code, plan.outerIsSheet, take);
  ShowWhen("cPrn"_code, [this, &plan] { return plan.isPrinted || !ZR_CanPrintAndCut(m_session.cutter); });
  ShowWhen("cEdg"_code, [&plan] { return plan.isPrinted; });
  AddButtons();
}

void CZR_VyrnCutSettings2Dialog::AddButtons() {
  const CZR_VyrnCutter& cutter = m_session.cutter;
  const auto has = [&cutter](ModelFlags flag) { return HasAny(cutter.GetTraits().flags, flag); };
  const auto savesOnly = [&cutter] { return HasAny(cutter.GetTraits().flags2, ModelFlags2::NoDirectOutput); };
  const auto isSecondEclips = [this] { return m_eclips && m_eclips->IsSecond(); };
  ShowWhen(kCut, [=] { return !savesOnly(); });
  EnableWhen({kCut, CutAnswer::kSave}, [this] { return !m_session.jobs.GetJobs().empty(); });
  ShowWhen(CutAnswer::kPrintAndCut, [&cutter] { return ZR_CanPrintAndCut(cutter); });
  ShowWhen(CutAnswer::kSave, [=] { return savesOnly() || has(ModelFlags::SaveButton); });
  ShowWhen(CutAnswer::kSetOrigin, [=] { return has(ModelFlags::OriginButton); });
  ShowWhen(CutAnswer::kCalibrate, [&cutter] { return cutter.GetTraits().pad == PadKind::Silhouette; });
  ShowWhen(kLoadMat, [this] { return m_eclips.has_value(); });
  ShowWhen(kUnloadMat, isSecondEclips);
  ShowWhen(CutAnswer::kLaserPass, [=, this] { return isSecondEclips() || (m_eclips && m_form == Classic); });
}

void CZR_VyrnCutSettings2Dialog::SetupControls() {
  CreatePanes();
  ListenToPanes();
  m_pad.SetClickFilter([this] { return ZR_ConnectDevice(*m_session.GetDevice(), &m_session.document); });
  m_preview.m_OnPick.Add([this](Point inches) {
    if (m_eclips->GoTo(inches)) SetTargetMode(false);
  });
  m_outlook.m_OnPick.Add([this](std::size_t part) { PickPart(part); });
  OnToolChanged();
  if (!m_eclips) return;
  // The cutter is asked once the window is open, as the user may have to be told why a mode is not to be had.
  After({}, [this] {
    if (!CanChangeCutMode(m_session.jobs.GetCutMode(m_session.cutter)))
      m_session.cutter.GetSettings().cutMode = CutMode::Wysiwyg;
    m_general.UpdateControlsFromData();
  });
}

void CZR_VyrnCutSettings2Dialog::CreatePanes() {
  const bool hasAllPages = m_form == Tabbed && !HasFewPages(m_session.cutter);
  m_session.jobs.offersCopies = hasAllPages;
  m_session.Regroup([&] { return m_session.jobs.SetSplitsIntoTiles(hasAllPages && m_session.jobs.plan.inTiles); });
  m_tabs.AddTab(m_general, "CZRNS_VyrnCutSettingsPane_GeneralViewController");
  if (m_form == Tabbed) {
    m_tabs.AddTab(m_layers.emplace(m_session), "CZRNS_VyrnCutSettingsPane_LayersViewController");
    m_tabs.AddTab(m_colors.emplace(m_session), "CZRNS_VyrnCutSettingsPane_CutByColorViewController");
  }
  if (hasAllPages) m_tabs.AddTab(m_copies.emplace(m_session), "CZRNS_VyrnCutSettingsPane_ExtrasViewController");
  m_tabs.SelectTab(0);
}

void CZR_VyrnCutSettings2Dialog::ListenToPanes() {
  const auto refresh = [this](CutPane&) { RefreshPreview(); };
  m_general.m_OnChange.Add(refresh);
  m_general.m_canChangeCutMode = [this](CutMode mode) { return CanChangeCutMode(mode); };
  m_general.m_material.m_OnChange.Add([this](MaterialControls&) { OnToolChanged(); });
  m_general.m_port.m_OnNeedsPort.Add([this](PortControls&) { ReleaseBladeMover(); });
  m_general.m_selectModel = [this](std::size_t model) { SelectModel(model); };
  m_general.m_OnButton.Add([this](Code button) { OnCommand(button); });
  if (m_layers) m_layers->m_OnChange.Add(refresh);
  if (m_colors) {
    m_colors->m_OnChange.Add(refresh);
    m_colors->m_list.m_OnSelect.Add([this](RowList&) { m_preview.Mark(FindMarked()); });
  }
  if (m_copies) m_copies->m_OnChange.Add(refresh);
  // The general page and the layers have presets, which the other one may have changed.
  m_tabs.m_OnPage.Add([this](CZR_ControlTab&) {
    m_general.UpdateControlsFromData();
    if (m_layers) m_layers->UpdateControlsFromData();
    m_preview.Mark(FindMarked());
  });
}

void CZR_VyrnCutSettings2Dialog::SelectModel(std::size_t model) {
  ReleaseBladeMover();
  m_pad.SetDevice(nullptr);
  m_session.cutter.SetModelIndex(model);
  m_session.edit.OnModelChosen();
  m_general.m_port.Reload();
  m_session.workspace.Changed(Change::Settings);
  UpdateControlsFromData();
}

void CZR_VyrnCutSettings2Dialog::UpdateControlsFromData() {
  FieldsDialog::UpdateControlsFromData();
  const bool isMoved = m_eclips && m_eclips->GetMode() != CutMode::Wysiwyg;
  m_pad.SetDevice(m_session.GetDevice());
  m_pad.Show(isMoved);
  m_target.Show(isMoved && m_eclips->IsSecond());
  if (!isMoved) SetTargetMode(false);
}

bool CZR_VyrnCutSettings2Dialog::BuildJobs() {
  return m_session.BuildJobs(m_form == Tabbed ? m_session.jobs.plan.jobs : JobOptions{});
}

// Shows what would be cut now. If the user does not wait for that, as with thousands of shapes, the window closes.
void CZR_VyrnCutSettings2Dialog::RefreshPreview() {
  JobLook look;
  if (!BuildJobs() || !m_session.Work([&] { look = ZR_FindLook(m_session.jobs, m_session.cutter); })) {
    m_preview.SetData({});  // the objects that the preview has shown are gone
    return GiveUp();
  }
  JobOutlook outlook = ZR_FindOutlook(m_session, look.pieces);
  m_parts = std::move(outlook.parts);
  ShowParts();
  m_doubtful = std::move(outlook.doubtful);
  look.doubtful = FindMarked();
  m_preview.SetData({.look = std::move(look),
                     .copies = m_session.jobs.GetCopies(),
                     .bounds = m_session.jobs.GetBounds(),
                     .mode = m_session.jobs.GetCutMode(m_session.cutter),
                     .mirror = m_session.jobs.plan.mirror,
                     .mirrorMiddle = m_session.jobs.GetMirrorMiddle({}, m_session.cutter)});
  if (m_copies) m_copies->ShowTotals();
  if (m_colors) m_colors->ShowTicks();
  m_general.UpdateControlsFromData();  // its cut mode and its number of colors may have changed
  FieldsDialog::UpdateControlsFromData();
}

// What the jobs are cut with. A layer has its own values; the others follow the cutter's tool, which may have changed
// since they were built.
CZR_String CZR_VyrnCutSettings2Dialog::SayMaterial() const {
  const CZR_VyrnCutter& cutter = m_session.cutter;
  std::set<CZR_String> met;
  CZR_String all;
  for (const CZR_VyrnCutJob& job : m_session.jobs.GetJobs()) {
    for (auto tool : std::span(job.tools).first(job.hasTwoTools ? 2 : 1)) {
      if (!job.isMaterialJob) tool = cutter.GetSettings().GetTool(tool.slot, tool.holder);
      if (job.isColorJob && !job.isMaterialJob)
        tool = ZR_FindTool(m_session.jobs.colorGroups.groups[job.colorGroup], cutter, tool);
      const CZR_String text = m_general.m_material.Summarize(tool);
      if (!text.empty() && met.insert(text).second) all += (all.empty() ? "" : "; ") + text;
    }
  }
  return all;
}

// Fills the line above the buttons. The material stands before the first part that is no warning and no button.
void CZR_VyrnCutSettings2Dialog::ShowParts() {
  std::vector<LabelPart> parts = ZR_GetLabelParts(m_parts);
  const auto first =
      std::ranges::find_if(parts, [](const LabelPart& each) { return !each.warns && each.click == LabelPart::None; });
  const CZR_String material = SayMaterial();
  if (first != parts.end() && !material.empty()) first->text = material + "\u00a0\u00a0·\u00a0 " + first->text;
  m_outlook.SetParts(parts);
}

// A click on a part of the line changes the job, or marks the objects that the part is about, until the next click.
void CZR_VyrnCutSettings2Dialog::PickPart(std::size_t part) {
  if (part >= m_parts.size()) return;
  if (m_parts[part].switches) return m_parts[part].switches(m_session);
  m_picked = m_picked == m_parts[part].objects ? CutObjects() : m_parts[part].objects;
  if (m_colors) m_colors->m_list.SelectRow({});
  m_preview.Mark(FindMarked());
}

// The objects to mark: those of the selected color or of the clicked part of the line, else the doubtful ones.
CutObjects CZR_VyrnCutSettings2Dialog::FindMarked() const {
  const std::optional<std::size_t> row =
      m_colors && m_colors->IsVisible() ? m_colors->m_list.GetSelectedRow() : std::nullopt;
  if (!row) return m_picked.empty() ? m_doubtful : m_picked;
  CutObjects ofColor = m_session.jobs.GetShapes();
  std::erase_if(ofColor, [&](const CZR_VyrnObject* shape) { return !m_session.jobs.colorGroups.IsOf(*row, *shape); });
  return ofColor;
}

// Selects those objects on the mat, as the user leaves the window to change them.
void CZR_VyrnCutSettings2Dialog::SelectPicked() {
  if (m_picked.empty()) return;
  CZR_VyrnSelection& selection = m_session.document.GetCurrentPage()->GetSelection();
  selection.Clear();
  selection.Add(m_picked);
  m_session.workspace.Changed(Change::Selection);
}

// The preview is made anew for another model, tool or kind of lines, but not for each step of a speed or force.
void CZR_VyrnCutSettings2Dialog::OnToolChanged() {
  const CZR_VyrnCutterSettings& settings = m_session.cutter.GetSettings();
  const CZR_VyrnCutterSettingsToolData& tool = settings.GetTool(settings.GetToolIndex());
  const std::vector<long> choices{long(m_session.cutter.GetModelIndex()), tool.slot, tool.holder, tool.takesAllLines,
                                  tool.drawsFirst, settings.separatePens};
  if (std::exchange(m_toolChoices, choices) != choices)
    RefreshPreview();
  else
    ShowParts();
}

bool CZR_VyrnCutSettings2Dialog::CanChangeCutMode(CutMode mode) {
  if (!m_eclips) return true;
  m_pad.Stop();
  const bool isReached = m_eclips->SetMode(mode);
  UpdateControlsFromData();
  return isReached;
}

void CZR_VyrnCutSettings2Dialog::SetTargetMode(bool isOn) {
  m_target.SetPressed(isOn);
  if (isOn != m_preview.IsPickMode()) m_preview.SetPickMode(isOn);
}

bool CZR_VyrnCutSettings2Dialog::UpdateDataFromControls() {
  if (!m_general.Accept() || !BuildJobs()) return false;
  if (m_session.jobs.GetJobs().empty()) {
    ZR_TellOfNothingToCut(m_session);
    return false;
  }
  return !m_copies || m_copies->Accept();
}

// None: that command does not end the window. False: a value is missing, or the user does not agree.
std::optional<bool> CZR_VyrnCutSettings2Dialog::MayEndWith(Code command) {
  switch (command) {
    case kCut:
      return UpdateDataFromControls() && ZR_AgreesToJobs(m_session) && CheckWidth();
    case CutAnswer::kSave:  // copies in a file have always been as wide as the user wants
      return UpdateDataFromControls() && ZR_AgreesToJobs(m_session) && ZR_AskWhereToSave(m_session);
    case CutAnswer::kSetOrigin:
    case CutAnswer::kLaserPass:
      return UpdateDataFromControls();
    case CutAnswer::kPrintAndCut:
    case CutAnswer::kReplaceTool:
    case CutAnswer::kCalibrate:
      return m_general.Accept();
    case CutAnswer::kOtherCutter:
    case Answer::kCancel:
      return true;
    default:
      return std::nullopt;
  }
}

bool CZR_VyrnCutSettings2Dialog::CheckWidth() const {
  const CopyGrid copies = m_session.jobs.GetCopies();
  return !copies.isOn || copies.GetSize().x <= kWidestCopies || ZR_RefuseValue(Text::kCopiesTooWide, ZR_MB_ICONWARNING);
}

bool CZR_VyrnCutSettings2Dialog::OnCommand(Code command) {
  if (m_preview.OnZoomCommand(command)) return true;
  m_pad.Stop();
  if (const std::optional<bool> mayEnd = MayEndWith(command)) {
    if (*mayEnd) EndWithResult(command == kCut ? Answer::kOk : command);
    return true;
  }
  switch (command) {
    case CutButton::kSettings:
      if (m_general.Accept()) ShowSettings();
      break;
    case CutButton::kTickAll:
      TickAll();
      break;
    case kChooseOrder:
      if (UpdateDataFromControls()) ZR_ChooseCutOrder(m_session.document, m_session.cutter, m_session.jobs);
      break;
    case CutAnswer::kTestCut:
      OnTestCut();
      break;
    case kLoadMat:
    case kUnloadMat:
      m_eclips->MoveMat(command == kLoadMat);
      break;
    case kTarget:
      SetTargetMode(!m_preview.IsPickMode());
      break;
    default:
      return FieldsDialog::OnCommand(command);
  }
  return true;
}

void CZR_VyrnCutSettings2Dialog::OnTestCut() {
  ReleaseBladeMover();
  if (!m_general.Accept()) return;
  if (HasAny(m_session.cutter.GetTraits().dialogs, CutDialog::TestCut)) return EndWithResult(CutAnswer::kTestCut);
  CZR_VyrnDevice* const device = m_session.GetDevice();
  if (!device) return ZR_TellOfCutter(Text::kCannotDrive);
  if (m_session.cutter.GetTraits().pad != PadKind::Silhouette) return ZR_CutTestShape(*device);
  CZR_VyrnSilhouetteTestCutDialog(*device).Run(m_session.document);
}

void CZR_VyrnCutSettings2Dialog::TickAll() {
  m_session.jobs.colorGroups.SelectAll();
  for (CUT_MATERIAL_PRESET_GROUP& group : m_session.jobs.materialGroups.groups) group.SetSelected(true);
  ShowGroups();
}

void CZR_VyrnCutSettings2Dialog::ShowGroups() {
  if (m_layers) m_layers->ShowGroups();
  if (m_colors) m_colors->ShowGroups();
  RefreshPreview();
}

void CZR_VyrnCutSettings2Dialog::ShowSettings() {
  ReleaseBladeMover();
  ZR_CutDialogs().at(CutDialog::Settings)(m_session);
  m_session.workspace.Changed(Change::Settings);
  m_general.UpdateControlsFromData();
  UpdateControlsFromData();
  RefreshPreview();
}

void CZR_VyrnCutSettings2Dialog::ConfirmAreaTest() {
  CZR_VyrnDevice* const device = m_session.GetDevice();
  if (!device || !UpdateDataFromControls()) return;
  const CZR_DoubleRect& bounds = m_session.jobs.GetBounds();
  const CZR_String size = ZR_SaySize(bounds.Width() / kUnitsPerInch, bounds.Height() / kUnitsPerInch,
                                     ZR_GetDisplayUnit(m_session.workspace));
  const CZR_String question = ZR_FormatText(CZR_String(Text::kAreaTest), size);
  const CZR_String title(Text::kAreaTestTitle);
  if (CZR_MessageBox{ZR_MB_OKCANCEL | ZR_MB_ICONINFO, title, question}.Show() != Answer::kOk) return;
  ZR_RunJob(title,
            [&](CZR_VyrnProgress& progress) { return device->AreaTest(m_session.document, m_session.jobs, progress); });
  ZR_ReportDeviceError(device->GetError(), device->GetPortProblem());
}

// Closes the connection. An eclips goes back to its first mode, which needs none.
void CZR_VyrnCutSettings2Dialog::ReleaseBladeMover() {
  m_pad.Stop();
  if (m_eclips && m_eclips->GetMode() != CutMode::Wysiwyg && CanChangeCutMode(CutMode::Wysiwyg)) {
    m_session.cutter.GetSettings().cutMode = CutMode::Wysiwyg;
    m_general.UpdateControlsFromData();
  }
  CZR_VyrnDevice* const device = m_session.device.get();
  if (!device || !device->IsConnected()) return;
  ZR_TalkTo(*device, [&] {
    if (!m_eclips) device->EndJob(HeadAtEnd::InPlace);
    device->Close();
  });
}

// An eclips that is about to cut keeps its head where the user has moved it.
void CZR_VyrnCutSettings2Dialog::EndWithResult(Code code) {
  if (code == CutAnswer::kOtherCutter || code == Answer::kCancel) SelectPicked();
  if (!m_eclips || (code != Answer::kOk && code != CutAnswer::kLaserPass)) ReleaseBladeMover();
  m_pad.SetDevice(nullptr);
  m_session.workspace.Changed(Change::Settings);
  EndDialog(code);
}
