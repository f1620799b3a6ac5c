#include "engrave/dialogs/panes/VyrnEngraveSettingsPane_General.h"

#include "core/MessageBox.h"
#include "core/text/SharedTexts.h"
#include "cutting/dialogs/cut/JobOutlook.h"
#include "document/FeedSide.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/cut/Doubts.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/VyrnObject.h"
#include "engrave/EngraveJob.h"
#include "output/ThickLines.h"
#include "ui/windows/FileDialog.h"
#include "ui/windows/VyrnRenameDialog.h"

namespace Text {
constexpr TextId kFirstEngraveType{1374}, kOwnValues{1339};
constexpr TextId kPresetAndPen{28010}, kThisProject{28011}, kPresetNow{28015}, kLastBurnt{28016},
    kPresetAndRepeat{28017};
constexpr TextId kEngravedWith{28019}, kCutWith{28020}, kPen{28021}, kNothingIsCut{28022};
constexpr TextId kAlongEdges{28023}, kEngraveAreas{28024}, kAllWith{28025}, kColorsByPens{28026}, kAlongMiddle{28027},
    kAsTheyLook{28028}, kAllWidth{28029}, kOnlyMiddle{28030}, kStampAway{28031}, kStampReversed{28032},
    kMirrorAndInvert{28033}, kBurntTurned{28034}, kAsItLies{28035};
constexpr TextId kAddEngravePreset{28000};
constexpr TextId kEngravePresetName{28001};
constexpr TextId kReplaceEngravePresetTitle{28002};
constexpr TextId kReplaceEngravePreset{28003};
constexpr TextId kCannotSaveEngravePreset{28004};
constexpr TextId kCannotReadEngravePreset{28005};
constexpr TextId kIsNoEngravePreset{28006};
constexpr TextId kCannotDeleteEngravePreset{28007};
}  // namespace Text

using General = CZR_VyrnEngraveSettingsPane_General;

constexpr Code kCutter = "mCtr"_code, kModel = "mMod"_code, kPreset = "mPrs"_code, kSelectionOnly = "cSel"_code,
               kTakeOther = "bTwo"_code, kAddPreset = "bAdd"_code, kRemovePreset = "bRem"_code,
               kOpenPreset = "bOpn"_code;
void General::InitControls() {
  AttachControls({{kCutter, &m_cutters},
                  {kModel, &m_model},
                  {kPreset, &m_presets},
                  {kSelectionOnly, &m_selectionOnly},
                  {"sTwo"_code, &m_twoPresets},
                  {kTakeOther, &m_takeOther}});
  m_cutters.ShowCutter(m_owner.GetCutter());
  m_model.SetItems(m_owner.GetCutter().ListModels());
  m_owner.GetOutlook().m_OnPick.Add([this](std::size_t part) { SwitchPart(part); });
  m_ports.Create(*this, "vPrt"_code);
  AddList("mTyp"_code, &Preset::markMode, Text::kFirstEngraveType, 4);
  AddList("mDpi"_code, &Preset::resolutionIndex, [this] {
    Choices choices;
    for (const auto& [index, dpi] : ZR_ListResolutions(GetModel())) choices.emplace_back(std::to_string(dpi), index);
    return choices;
  });
  AddCheck("cMir"_code, &Preset::mirror);
  AddCheck("cInv"_code, &Preset::invert);
  AddCheck("cImm"_code, &Preset::immediate);
  AddCheck("cAct"_code, &Preset::useAccArea);
}

void General::ShowRules() {
  m_model.SetCurSel(int(m_owner.GetCutter().GetModelIndex()));
  if (std::exchange(m_presetNames, GetPresets().ListNames()) != m_presetNames) m_presets.SetItems(m_presetNames);
  m_presets.SetCurSel(int(GetPresets().GetCurrentIndex()));
  m_selectionOnly.SetCheck(m_owner.GetJobs().onlySelected);
  ShowPresetsBefore();
  ShowPens();
  EnableIf(GetPresets().IsUserPresetCurrent(), {kRemovePreset});  // if it were hidden, the others would move
  ShowIf(GetPreset().markMode != MarkMode::ByColor, {"cInv"_code});
  EnableIf(GetPreset().CanInvert(), {"cInv"_code});
  ShowIf(ZR_CountsFromHead(GetPreset().GetPosition()) && !GetPreset().useOriginal, {"sPos"_code});
  const CutPlan& kept = m_owner.GetDocument().GetCutPlan();
  // What is mirrored along both axes is only turned.
  const bool isOfOther =
      kept.mirror.x != kept.mirror.y &&
      kept.IsMirroredForOther({m_owner.GetCutter().GetPlanKey(), m_owner.GetDocument().GetCurrentPage()->GetNumber()});
  ShowIf(GetPreset().mirror && isOfOther, {"sMir"_code});
}

// Resets the pens that have nothing to do in this job, so that they do not count when presets are compared.
General::Preset General::OnlyUsedPens(Preset preset) const {
  const PenColors used = m_owner.GetPenColors();
  for (std::size_t i = 0; i < preset.pens.size(); ++i) {
    Pen& pen = preset.pens[i];
    if (!used.contains(i))
      pen = {.color = pen.color, .rasterEnabled = pen.rasterEnabled, .vectorEnabled = pen.vectorEnabled};
  }
  return preset;
}

bool General::BurnsJobAlike(const Preset& a, const Preset& b) const {
  return ZR_BurnsAlike(OnlyUsedPens(a), OnlyUsedPens(b), GetModel());
}

std::vector<std::pair<TextId, ChosenPreset>> General::ListPresetsBefore() const {
  std::vector<std::pair<TextId, ChosenPreset>> list;
  const auto add = [&](TextId text, const ChosenPreset& preset) {
    const auto burnsAlike = [&](const auto& each) { return BurnsJobAlike(each.second.values, preset.values); };
    if (std::ranges::none_of(list, burnsAlike)) list.emplace_back(text, preset);
  };
  const std::vector<ChosenPreset>& before = m_owner.GetPresetsBefore();
  if (before.empty()) return list;
  add(Text::kThisProject, before[0]);
  if (const std::optional<ChosenPreset> now = GetPresets().GetUserPreset(before[0].name)) add(Text::kPresetNow, *now);
  if (before.size() > 1) add(Text::kLastBurnt, before[1]);
  return list;
}

// Shows the presets that were used before, if they burn this job differently: any of them may suit the material.
void General::ShowPresetsBefore() {
  const auto list = ListPresetsBefore();
  // Names a preset, with its values for the first pen that the other preset sets differently.
  const auto describe = [this](const ChosenPreset& preset, const ChosenPreset& other) -> CZR_String {
    const CZR_String name = preset.name.empty() ? CZR_String(Text::kOwnValues) : preset.name;
    const CZR_VyrnEngravePenPalette pens = OnlyUsedPens(preset.values).pens, others = OnlyUsedPens(other.values).pens;
    const auto [pen, unlike] = std::ranges::mismatch(pens, others);
    if (pen == pens.end()) return name;
    if (std::tie(pen->power, pen->speed) == std::tie(unlike->power, unlike->speed) && pen->repeat != unlike->repeat)
      return ZR_FormatText(CZR_String(Text::kPresetAndRepeat), name, pen - pens.begin() + 1, pen->repeat);
    return ZR_FormatText(CZR_String(Text::kPresetAndPen), name, pen - pens.begin() + 1, pen->power, pen->speed);
  };
  const bool isShown = list.size() > 1;
  CZR_String text;
  for (std::size_t i = 0; isShown && i < list.size(); ++i)
    text += (i > 0 ? " " : "") +
            ZR_FormatText(CZR_String(list[i].first), describe(list[i].second, list[i == 0 ? 1 : 0].second));
  m_twoPresets.SetText(text);
  m_twoPresets.Show(isShown);
  m_takeOther.Show(isShown);
}

CZR_String General::DescribePens(const std::set<std::size_t>& pens) const {
  constexpr std::size_t kMost = 3;
  CZR_String list;
  for (const std::size_t i : pens | std::views::take(kMost)) {
    const Pen& pen = GetPreset().pens[i];
    list += (list.empty() ? "" : "; ") + ZR_FormatText(CZR_String(Text::kPen), i + 1, pen.power, pen.speed);
  }
  return pens.size() > kMost ? list + "; …" : list;
}

// Tells with which pens the job is engraved and cut, and offers another way. Often the first one is wrong: black
// outlines go to the pen that engraves, which would scratch them, and the pieces of a puzzle would be engraved as
// areas.
void General::ShowPens() {
  m_parts.clear();
  m_switches.clear();
  if (const EngraveJob* const job = m_owner.GetJob()) {
    if (!job->IsEmpty()) {
      TellOfMat();
      TellOfLostLetters();
    }
    TellOfAreas(*job);
    TellOfLines(*job);
    TellOfThickLines(*job);
  }
  if (m_parts.empty()) m_parts.push_back({.text = CZR_String(m_owner.SayWhyNothing()), .warns = true});
  m_owner.GetOutlook().SetParts(m_parts);
}

void General::Tell(const CZR_String& text) {
  m_parts.push_back({.text = text, .startsRow = !m_parts.empty()});
  m_switches.emplace_back();
}

void General::Offer(const CZR_String& text, std::function<void(CutPlan&)> change) {
  m_parts.push_back({.text = text, .click = LabelPart::Acts});
  m_switches.push_back(std::move(change));
}

// What lies along a horizontal mat is burnt along the laser's depth.
void General::TellOfMat() {
  if (m_owner.GetDocument().GetMat().GetOrientation() == DocumentMat::Vertical) return;
  Tell(CZR_String(Text::kBurntTurned));
  if (GetPreset().rotary) return;  // words that go around a cup are meant to be turned
  Offer(CZR_String(Text::kAsItLies), [this](CutPlan&) {
    CZR_VyrnDocument& document = m_owner.GetDocument();
    document.SetMat(ZR_FedByOtherSide(document.GetMat()));
    document.UpdateUsableArea();
    m_owner.OnPresetChosen();
  });
  for (LabelPart& part : m_parts) part.warns = true;
}

void General::TellOfStamp() {
  const Preset& preset = GetPreset();
  if (preset.markMode != MarkMode::Stamp || (preset.mirror && preset.invert)) return;
  m_parts.push_back({.text = CZR_String(preset.invert ? Text::kStampReversed : Text::kStampAway), .warns = true});
  m_switches.emplace_back();
  Offer(CZR_String(Text::kMirrorAndInvert),
        [this](CutPlan&) { GetPresets().Edit([](Preset& changed) { changed.mirror = changed.invert = true; }); });
  m_parts.back().warns = true;
}

void General::TellOfAreas(const EngraveJob& job) {
  std::set<std::size_t> pens;
  for (const auto* const each : job.rasterObjects) pens.insert(ZR_FindRasterPen(*each, job.preset));
  if (pens.empty()) return;
  Tell(ZR_FormatText(CZR_String(Text::kEngravedWith), DescribePens(pens)));
  TellOfStamp();
  const bool hasFills = std::ranges::any_of(job.rasterObjects, [](const CZR_VyrnObject* each) {
    return ZR_HasVisibleFill(*each) && each->GetKind() != ObjectKind::Image;
  });
  const std::optional<LaserCut> cut = ZR_GetLaserCut(m_owner.GetJobs().plan);
  if (!hasFills || !CanCut() || (cut && cut->alongEdges)) return;
  const unsigned color = GetPreset().pens[ZR_FindCuttingPen(GetPreset().pens)].color;
  Offer(CZR_String(Text::kAlongEdges), [color](CutPlan& plan) { ZR_SetLaserCut(plan, LaserCut{color, true}); });
}

void General::TellOfLines(const EngraveJob& job) {
  const CZR_VyrnEngravePenPalette& pens = GetPreset().pens;
  std::set<std::size_t> used;
  for (const auto* const line : job.vectorObjects)
    used.insert(pens.FindNearestPen(line->GetStrokeColor().value.GetPacked()));
  if (!used.empty()) Tell(ZR_FormatText(CZR_String(Text::kCutWith), DescribePens(used)));
  if (used.empty() && !job.IsEmpty()) Tell(CZR_String(Text::kNothingIsCut));
  if (const std::optional<LaserCut> cut = ZR_GetLaserCut(m_owner.GetJobs().plan))
    return Offer(CZR_String(cut->alongEdges ? Text::kEngraveAreas : Text::kColorsByPens),
                 [](CutPlan& plan) { ZR_SetLaserCut(plan, {}); });
  const std::size_t strongest = ZR_FindCuttingPen(pens);
  const auto isWeaker = [&](std::size_t pen) { return ZR_GetBurn(pens[pen]) < ZR_GetBurn(pens[strongest]); };
  if (CanCut() && std::ranges::any_of(used, isWeaker))
    Offer(ZR_FormatText(CZR_String(Text::kAllWith), DescribePens({strongest})),
          [color = pens[strongest].color](CutPlan& plan) { ZR_SetLaserCut(plan, LaserCut{color}); });
}

void General::TellOfThickLines(const EngraveJob& job) {
  const std::span<const CZR_VyrnCutJob> jobs = m_owner.GetJobs().GetJobs();
  const std::size_t count = jobs.empty() || !CanCut() ? 0 : jobs.front().thickLines;
  const bool isWhole = ZR_CutsStripes(m_owner.GetJobs().plan);
  const auto isThick = [](const CZR_VyrnObject* line) { return ZR_HasThickLine(*line); };
  if (count == 0 || (!isWhole && std::ranges::none_of(job.vectorObjects, isThick))) return;
  Tell(ZR_SayCount(count, isWhole ? Text::kAsTheyLook : Text::kAlongMiddle));
  Offer(isWhole ? CZR_String(Text::kOnlyMiddle) : ZR_SayCount(count, Text::kAllWidth),
        [isWhole](CutPlan& plan) { ZR_SetCutsStripes(plan, !isWhole); });
}

void General::TellOfLostLetters() {
  const CZR_String lost = ZR_SayLettersLost(m_owner.GetDocument(), m_owner.GetJobs(), m_owner.GetCutter());
  if (lost.empty()) return;
  Tell(lost);
  m_parts.back().warns = true;
}

bool General::CanCut() const {
  return GetPreset().vectorFunction != Preset::kAllAsRaster && GetPreset().markMode != MarkMode::Stamp;
}

void General::SwitchPart(std::size_t part) {
  if (part >= m_switches.size() || !m_switches[part]) return;
  const auto change = m_switches[part];
  change(m_owner.GetJobs().plan);
  m_owner.OnOtherObjects();
}

// Takes the preset that follows the present one in the list; if that is not in it, the second.
void General::TakeOtherPreset() {
  const auto list = ListPresetsBefore();
  Preset current = GetPreset();
  current.mirror = false;
  const auto chosen =
      std::ranges::find_if(list, [&](const auto& each) { return BurnsJobAlike(current, each.second.values); });
  const std::size_t next = chosen == list.end() ? 1 : std::size_t(chosen - list.begin() + 1);
  if (list.size() > 1) GetPresets().TakeMaterial(list[next % list.size()].second);
}

bool General::CanSend() const {
  const CZR_VyrnDevicePort& port = m_owner.GetCutter().GetSettings().GetPort();
  return port.kind != PortKind::Tcp || !port.path.empty();
}

bool General::OnCommand(Code command) {
  switch (command) {
    case kCutter:
      m_owner.OnOtherCutter(m_cutters.GetOther());
      return true;
    case kModel:
      m_owner.GetCutter().SetModelIndex(std::size_t(m_model.GetCurSel()));
      m_ports.Reload();
      m_owner.OnModelChanged();
      return true;
    case kSelectionOnly:
      m_owner.GetJobs().onlySelected = m_selectionOnly.GetCheck();
      m_owner.OnOtherObjects();
      return true;
    case kPreset:
      GetPresets().SelectAt(std::size_t(m_presets.GetCurSel()));
      break;
    case kTakeOther:
      TakeOtherPreset();
      break;
    case kAddPreset:
      OnAddPreset();
      break;
    case kRemovePreset:
      OnRemovePreset();
      break;
    case kOpenPreset:
      OnOpenPreset();
      break;
    default:
      return EngravePane::OnCommand(command);
  }
  m_owner.OnPresetChosen();
  return true;
}

void General::OnAddPreset() {
  const auto save = [this](const CZR_String& typed) {
    const std::string_view name = ZR_Trim(typed);
    if (name.empty()) {
      ZR_MessageBoxById(Text::kPresetNameMissing);
      return false;
    }
    const CZR_MessageBox question{ZR_MB_YESNO | ZR_MB_ICONWARNING, CZR_String(Text::kReplaceEngravePresetTitle),
                                  ZR_FormatText(CZR_String(Text::kReplaceEngravePreset), name)};
    if (GetPresets().FindUserPreset(name) && question.Show() != Answer::kOk) return false;
    const WriteResult result = GetPresets().SaveCurrentAs(name);
    if (!result) ZR_MessageBoxById(Text::kCannotSaveEngravePreset, name, ZR_SayWhyNot(result));
    return bool(result);
  };
  CZR_VyrnRenameDialog::Ask({.title = Text::kAddEngravePreset, .label = Text::kEngravePresetName, .accepts = save});
}

void General::OnRemovePreset() {
  if (!GetPresets().IsUserPresetCurrent() || GetPresets().DeleteCurrent()) return;
  ZR_MessageBoxById(Text::kCannotDeleteEngravePreset, m_presetNames[GetPresets().GetCurrentIndex()]);
}

void General::OnOpenPreset() {
  using enum CZR_VyrnEngravePresetManager::FileProblem;
  for (const CZR_Path& file : ZR_OpenFiles({}).paths) {
    WriteResult written;
    const auto problem = GetPresets().Import(file, written);
    if (problem == Unreadable) ZR_MessageBoxById(Text::kCannotReadEngravePreset, file.GetFilename());
    if (problem == NoPreset) ZR_MessageBoxById(Text::kIsNoEngravePreset, file.GetFilename());
    if (problem == Unwritable) ZR_MessageBoxById(Text::kCannotSaveEngravePreset, file.GetStem(), ZR_SayWhyNot(written));
  }
}
