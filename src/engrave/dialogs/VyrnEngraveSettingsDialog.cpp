#include "engrave/dialogs/VyrnEngraveSettingsDialog.h"

#include <numbers>
#include <unordered_set>

#include "core/MessageBox.h"
#include "cutting/dialogs/Hints.h"
#include "cutting/dialogs/VyrnCutterSaveCutDialog.h"
#include "cutting/dialogs/layout/VyrnCutPathSorterDialog.h"
#include "engrave/VyrnDeviceKovEngraver.h"
#include "engrave/dialogs/panes/Options.h"
#include "engrave/dialogs/panes/VyrnEngraveSettingsPane_General.h"
#include "engrave/dialogs/panes/VyrnEngraveSettingsPane_Pens.h"
#include "geometry/Boxes.h"
#include "workspace/CommandCodes.h"
#include "workspace/DisplayUnit.h"
#include "workspace/Edits.h"

namespace Text {
constexpr TextId kLargerThanField{3095}, kBeyondBed{28009}, kCutsInStamps{28018};
}

namespace {

constexpr Code kOrder = "bPrv"_code;
constexpr double kRounding = 1e-6;  // inches

// The field is the mat, which may be larger than the bed. For a job that starts where the head is, the head is taken to
// be at the best place.
bool FitsBed(const EngraveJob& job, Point bed) {
  const CZR_VyrnEngravePreset& preset = job.preset;
  const CZR_DoubleRect box = ZR_MapBox(job.toField, job.bounds);
  const bool isAtHead = preset.position == EngravePosition::Center && !preset.useOriginal;
  const CZR_DoubleRect burnt =
      isAtHead ? CZR_DoubleRect{0, 0, box.Width(), box.Height()} : ZR_MovedBox(box, job.GetOffset());
  const bool fitsAcross = burnt.left >= -kRounding && burnt.right <= bed.x + kRounding;
  return fitsAcross && (preset.rotary || (burnt.top >= -kRounding && burnt.bottom <= bed.y + kRounding));
}

bool FitsField(const EngraveJob& job, const DocumentMat& mat) {
  const CZR_VyrnEngravePreset& preset = job.preset;
  if (!preset.useSmartCenter || preset.position != EngravePosition::Center) return true;
  const CZR_DoubleRect box = ZR_MapBox(ZR_TurnPageToField(mat), job.bounds);
  const Point borders = Point{preset.borderHorizontalMargin, preset.borderVerticalMargin} * (2 * preset.borderCheck);
  return box.Width() + borders.x <= preset.fieldX + kRounding && box.Height() + borders.y <= preset.fieldY + kRounding;
}

}  // namespace

using Dialog = CZR_VyrnEngraveSettingsDialog;

struct Dialog::PaneKind {
  const char *name, *hint;
  std::unique_ptr<EngravePane> (*make)(EngravePaneOwner&);
  std::optional<MarkMode> markMode{};  // the only mode in which the pane is shown; none: it always is

  template <class Pane>
  static std::unique_ptr<EngravePane> Make(EngravePaneOwner& owner) {
    return std::make_unique<Pane>(owner);
  }
  static const PaneKind kAll[6];
};

const Dialog::PaneKind Dialog::PaneKind::kAll[] = {
    {"General", "general", Make<CZR_VyrnEngraveSettingsPane_General>},
    {"Pens", "pen", Make<CZR_VyrnEngraveSettingsPane_Pens>},
    {"Advanced", "advanced", Make<CZR_VyrnEngraveSettingsPane_Advanced>},
    {"Paper", "paper", Make<CZR_VyrnEngraveSettingsPane_Paper>},
    {"Raster", "raster", Make<CZR_VyrnEngraveSettingsPane_Raster>, MarkMode::OneBit},
    {"Stamp", "stamp", Make<CZR_VyrnEngraveSettingsPane_Stamp>, MarkMode::Stamp},
};

void Dialog::Register() {
  CZR_VyrnDeviceKovEngraver::Register();
  ZR_CutDialogs()[CutDialog::Engrave] = [](CutSession& session) { return Dialog(session).Run(); };
}

Dialog::CZR_VyrnEngraveSettingsDialog(CutSession& session)
    : m_session(session),
      m_presets(session.cutter, session.jobs.plan),
      m_presetsBefore(ZR_FindPresetsBefore(session.document.GetCutPlan(), session.cutter)),
      m_preview(session.cutter, session.document, GetUnit()) {}

Unit Dialog::GetUnit() const { return ZR_GetDisplayUnit(m_session.workspace); }

Code Dialog::Run() {
  const MatSize before = m_session.document.GetMat().GetMatSizeUnits();
  m_session.showJobs = [this] { OnOtherObjects(); };
  const Code code = DoModal("CZRNS_VyrnEngraveSettingsWindowController");
  m_session.showJobs = nullptr;
  if (m_session.document.GetMat().GetMatSizeUnits() != before) m_session.workspace.OnCommand(CommandCode::kFitMat);
  return code;
}

void Dialog::InitControls() {
  AttachControls({{"tbCt"_code, &m_tabs},
                  {"uPrv"_code, &m_preview},
                  {"uHlp"_code, &m_help},
                  {"cSee"_code, &m_asSeen},
                  {"sPen"_code, &m_outlook},
                  {"bCut"_code, &m_engrave}});
  m_asSeen.SetCheck(m_session.jobs.plan.asSeen);
  for (const PaneKind& kind : PaneKind::kAll) {
    if (!kind.markMode) AddPane(kind);
  }
  m_tabs.m_OnPage.Add([this](CZR_ControlTab&) { ShowHelp(); });
}

void Dialog::UpdateControlsFromData() {
  BuildJobs();
  TakeMat();
  OnPresetEdited();
  m_tabs.SelectTab(0);
}

void Dialog::AddPane(const PaneKind& kind) {
  m_tabs.AddTab(*m_panes.emplace_back(&kind, kind.make(*this)).second,
                ZR_FormatText("CZRNS_VyrnEngraveSettingsPane_%sViewController", kind.name));
}

void Dialog::ShowModeTab() {
  const MarkMode mode = GetPresets().GetCurrent().markMode;
  const std::optional<MarkMode> shown = m_panes.back().first->markMode;
  if (shown == mode) return;
  if (shown) {
    m_tabs.RemoveTab(int(m_panes.size()) - 1);
    m_panes.pop_back();
  }
  for (const PaneKind& kind : PaneKind::kAll) {
    if (kind.markMode == mode) {
      AddPane(kind);
      m_tabs.SelectTab(0);
    }
  }
}

void Dialog::ShowHelp() {
  const auto tab = std::size_t(m_tabs.GetSelectedTab());
  if (tab < m_panes.size()) ZR_ShowHintPage(m_help, "Engrave", m_panes[tab].first->hint);
}

void Dialog::BuildJobs() {
  if (!m_session.BuildJobs()) GiveUp();
  m_preview.SetJob(m_session.jobs.GetJobs().empty() ? CZR_VyrnCutJob{} : m_session.jobs.GetJobs().front(),
                   m_session.jobs.plan.order);
}

// Around a cylinder the field is as high as the cylinder's circumference.
void Dialog::TakeField(Point inches) {
  const CZR_VyrnEngravePreset& preset = GetPresets().GetCurrent();
  GetPresets().SetField({inches.x, preset.rotary ? preset.rotaryDiameter * std::numbers::pi : inches.y});
}

void Dialog::TakeMat() {
  TakeField(ZR_GetEngraveField(m_session.document.GetMat()));
  m_field = {GetPresets().GetCurrent().fieldX, GetPresets().GetCurrent().fieldY};
}

// A preset changes the size of the mat only for a round piece. With the next flat one the former size comes back.
void Dialog::OnPresetChosen() {
  const bool isRound = GetPresets().GetCurrent().rotary, wasRound = m_session.jobs.plan.laser.rotary.has_value();
  TakeMat();
  if (wasRound && !isRound) TakeField(GetFlatField().value_or(GetPresets().GetModel().GetBed()));
  if (wasRound || isRound) m_field = ZR_GetEngraveField(m_session.document.GetMat());
  OnPresetEdited();
}

void Dialog::OnModelChanged() {
  m_presets = {m_session.cutter, m_session.jobs.plan};
  m_presetsBefore = ZR_FindPresetsBefore(m_session.document.GetCutPlan(), m_session.cutter);
  TakeField(GetPresets().GetModel().GetBed());
  m_session.workspace.Changed(Change::Settings);
  OnOtherObjects();  // each model has its own "Selection only"
}

void Dialog::OnOtherObjects() {
  BuildJobs();
  OnPresetEdited();
}

void Dialog::OnOtherCutter(Code other) {
  m_session.otherCutter = other;
  if (other != 0) EndDialog(Answer::kCancel);
}

// A size that the document refuses stays in the preset alone.
void Dialog::OnPresetEdited() {
  const CZR_VyrnEngravePreset& preset = GetPresets().GetCurrent();
  ZR_SetLaserPreset(m_session.jobs.plan, m_session.cutter, m_session.document.GetMat(), GetPresets().GetChosen());
  m_session.cutter.GetSettings().startsAtOnce = preset.immediate;
  const Point field{preset.fieldX, preset.fieldY};
  if (std::exchange(m_field, field) != field &&
      m_session.document.SetMatSizeUnits({ZR_ToThousandths(field.y), ZR_ToThousandths(field.x)})) {
    m_session.Work([this] { m_session.jobs.PrepareFromDocument(*m_session.document.GetCurrentPage()); });
    BuildJobs();
  }
  ShowModeTab();
  m_preview.RenderEngraveImage(preset);  // the pane of pens lists the colors that this finds
  m_engrave.Enable(!GetJob()->IsEmpty());
  for (const auto& [kind, pane] : m_panes) pane->Refresh();
}

bool Dialog::UpdateDataFromControls() {
  const CZR_VyrnEngravePreset& preset = GetPresets().GetCurrent();
  const std::span<const CZR_VyrnCutJob> jobs = m_session.jobs.GetJobs();
  const EngraveJob job(jobs.empty() ? CZR_VyrnCutJob{} : jobs.front(), m_session.document.GetMat(), preset, {});
  if (job.IsEmpty()) {
    ZR_TellOfNothingToCut(m_session);
    return false;
  }
  if (!FitsField(job, m_session.document.GetMat())) {
    ZR_MessageBoxById(Text::kLargerThanField);
    return false;
  }
  if (!ZR_AgreesToJobs(m_session, false, FindDoubts(job))) return false;
  ForgetOtherModels();
  return true;
}

// The project keeps the preset of the model that burns it, and not those of models that were chosen in between.
void Dialog::ForgetOtherModels() {
  auto materials = m_session.document.GetCutPlan().materials;
  const CZR_String model = m_session.cutter.GetPlanKey();
  materials[model] = std::move(m_session.jobs.plan.materials[model]);
  m_session.jobs.plan.materials = std::move(materials);
}

PenColors Dialog::GetPenColors() const {
  const std::optional<EngraveJob>& job = m_preview.GetEngraving();
  if (!job) return {};
  PenColors colors = ZR_ListPenColors(*job);
  // Whatever their color, the first pen burns the fills.
  if (job->preset.markMode != MarkMode::ByColor && !job->rasterObjects.empty()) colors.try_emplace(0);
  return colors;
}

std::vector<Doubt> Dialog::FindDoubts(const EngraveJob& job) {
  std::vector<Doubt> doubts;
  if (const std::vector cuts = ZR_FindCutsInStamps(job); !cuts.empty())
    doubts.push_back({"stamps", ZR_FormatText(CZR_String(Text::kCutsInStamps), cuts.size()), ZR_NameObjects(cuts)});
  const Point bed = GetPresets().GetModel().GetBed();
  if (FitsBed(job, bed)) return doubts;
  const auto& [left, top, right, bottom] = ZR_MovedBox(ZR_MapBox(job.toField, job.bounds), job.GetOffset());
  doubts.push_back({"bed", ZR_FormatText(CZR_String(Text::kBeyondBed), ZR_SaySize(bed.x, bed.y, GetUnit())),
                    ZR_FormatText("%.2f %.2f %.2f %.2f", left, top, right, bottom)});
  return doubts;
}

// Only lines that are cut have an order: the rest is burnt row by row.
void Dialog::ChooseOrder() {
  CutObjects lines;
  if (const std::span<CZR_VyrnCutJob> jobs = m_session.jobs.GetJobs(); !jobs.empty()) {
    const EngraveJob job(jobs.front(), m_session.document.GetMat(), GetPresets().GetCurrent(), {});
    const std::unordered_set<const CZR_VyrnObject*> cut(job.vectorObjects.begin(), job.vectorObjects.end());
    std::erase_if(jobs.front().objects, [&cut](const auto* each) { return !cut.contains(each); });
    lines = jobs.front().objects;
  }
  ZR_ChooseCutOrder(m_session.document, m_session.cutter, m_session.jobs,
                    ZR_FindScoredLines(lines, GetPresets().GetCurrent()));
  OnOtherObjects();
}

bool Dialog::OnCommand(Code command) {
  if (command == m_engrave.GetCode()) {  // no default button: Return after a power must not start the laser
    if (m_panes.front().second->CanSend()) return CZR_Dialog::OnCommand(Answer::kOk);
    m_tabs.SelectTab(0);
    return true;
  }
  if (command == kOrder) {
    ChooseOrder();
    return true;
  }
  if (command == m_asSeen.GetCode()) {
    m_session.jobs.plan.asSeen = m_asSeen.GetCheck();
    ZR_TakeChoices(m_session);
    return true;
  }
  if (command != CutAnswer::kSave) return m_preview.OnZoomCommand(command) || CZR_Dialog::OnCommand(command);
  if (UpdateDataFromControls() && ZR_AskWhereToSave(m_session)) EndDialog(command);
  return true;
}
