#include "cutting/models/VyrnCutterSettings.h"

#include "core/files/FreeName.h"

namespace {

using Preset = CZR_VyrnCutMaterialPreset;

template <auto... kMembers>
void Copy(const CutterValues& from, CutterValues& to) {
  ((to.*kMembers = from.*kMembers), ...);
}

using V = CutterValues;
CZR_VyrnBladePreset MakeBlade(const BladeRow& row) {
  CZR_VyrnBladePreset blade{row.name, row.type, row.defined};
  (HasAny(row.defined, BladeValues::OffsetIndex) ? blade.offsetIndex : blade.offset) = row.offset;
  (HasAny(row.defined, BladeValues::OvercutIndex) ? blade.overcutIndex : blade.overcut) = row.overcut;
  return blade;
}

constexpr double kLongestBladeLength = 100;  // millimetres

Preset MakeMaterial(const MaterialRow& row) {
  Preset preset = ZR_MakeMaterialPreset(row.text ? CZR_String(*row.text) : row.name, row.speed, row.pressure, row.type);
  preset.defined |= row.more | PresetValues::MultiCut;  // back to one pass after a thick material
  if (row.type == Preset::Draw) preset.defined |= PresetValues::Blade;
  const auto has = [&](PresetValues bit) { return HasAny(preset.defined, bit); };
  if (has(PresetValues::Blade)) preset.blade = kCustomPresetNames[Preset::Draw];
  if (has(PresetValues::SecondPressure)) preset.secondPressure = row.secondPressure;
  if (has(PresetValues::PlungeSpeed)) preset.plungeSpeed = preset.liftSpeed = row.plungeSpeed;
  preset.abt = has(PresetValues::Abt);
  preset.multiCut = row.multiCut;
  preset.startDepth = row.startDepth;
  preset.endDepth = row.endDepth;
  return preset;
}

MaterialRow GetPlainMaterial(const ModelTraits& traits, ToolKind kind) {
  return kind == Preset::Cut ? MaterialRow{"Cut", traits.cut.speed, traits.cut.pressure}
                             : MaterialRow{"Pen", traits.draw.speed, traits.draw.pressure, Preset::Draw};
}

bool IsCustom(const MaterialRow& row) { return std::string_view(row.name) == kCustomPresetNames[row.type]; }

MaterialRow GetCustomMaterial(const ModelTraits& traits, ToolKind kind) {
  const auto own =
      std::ranges::find_if(traits.materials, [kind](auto& row) { return row.type == kind && IsCustom(row); });
  return own == traits.materials.end() ? GetPlainMaterial(traits, kind) : *own;
}

}  // namespace

CZR_VyrnCutterSettings::CZR_VyrnCutterSettings(const CutterModel& model)
    : CutterValues(model.traits->defaults), m_model(&model), m_materials(model.traits->presetValues) {
  if (GetTraits().markKind != MarkKind::None) m_marks.emplace(*GetTraits().markLayout);
  ResetMarkPlacement();
  for (std::size_t kind = 0; kind < kPortKindCount; ++kind) m_ports[kind] = {PortKind(kind)};
  if (GetTraits().address) ApplyConnection({GetTraits().addressKind, GetTraits().address});
  if (GetTraits().feedsRoll) cutMode.reset();
  AddDefaultPresets();
  for (long slot = 0; slot < GetTraits().toolCount; ++slot) {  // the second holder has a pen at first
    m_slots.push_back(
        {{MakeTool(slot, Preset::Cut), MakeTool(slot, Preset::Draw)}, slot == 1 ? Preset::Draw : Preset::Cut});
  }
  // The custom entries begin with the model's own speed and force; all else is as in the default ones.
  for (Tool tool : m_slots[0].tools) {
    tool.ApplyMaterialPreset(MakeMaterial(GetCustomMaterial(GetTraits(), tool.holder)));
    Preset& custom = GetMaterialPresets().GetCustom(tool.holder);
    custom.defined |= PresetValues::MoveSpeed;  // only what it defines is stored
    tool.StoreIntoMaterialPreset(custom);
    custom.blade = kCustomPresetNames[tool.holder];
    tool.StoreIntoBladePreset(GetBladePresets().GetCustom(tool.holder));
  }
}

void CZR_VyrnCutterSettings::AddDefaultPresets() {
  const ModelTraits& traits = GetTraits();
  const BladeRow blades[] = {{"Blade", traits.bladeOffset, traits.overcut},
                             {.name = "Pen", .offset = 0, .overcut = 0, .type = Preset::Draw}};
  for (const BladeRow& row : traits.blades.empty() ? blades : traits.blades) {
    GetBladePresets().AddPreset(MakeBlade(row), row.isDefault);
  }
  const MaterialRow materials[] = {GetPlainMaterial(traits, Preset::Cut), GetPlainMaterial(traits, Preset::Draw)};
  for (const MaterialRow& row : traits.materials.empty() ? materials : traits.materials) {
    if (!IsCustom(row)) GetMaterialPresets().AddPreset(MakeMaterial(row), row.isDefault);
  }
}

CZR_VyrnCutterSettings::Tool CZR_VyrnCutterSettings::MakeTool(long slot, ToolKind kind) const {
  const ModelTraits& traits = GetTraits();
  const auto [speed, pressure] = kind == Preset::Cut ? traits.cut : traits.draw;
  Tool tool{.slot = slot, .pressure = pressure, .bladeDepth = 1};
  tool.speed = tool.moveSpeed = tool.plungeSpeed = tool.liftSpeed = speed;
  if (const Preset& preset = GetMaterialPresets().GetDefault(kind); !preset.custom) tool.ApplyMaterialPreset(preset);
  tool.secondPressure = traits.secondPressure.value_or(tool.pressure * 6 / 10);  // for scoring
  tool.SetBladePreset(GetBladePresets().GetDefault(kind));
  return tool;
}

void CZR_VyrnCutterSettings::ResetToDefaults() {
  Copy<&V::nominalSteps, &V::stepsPerInch, &V::measuredOn, &V::bladeWidth, &V::leastAngle, &V::originOffset,
       &V::scorePressure, &V::previewSpeed, &V::line, &V::portKind, &V::curveResolution, &V::commSpeed, &V::jogNormal,
       &V::jogFast, &V::useMoveSpeed, &V::moveSpeed>(GetTraits().defaults, *this);
  ResetMarkPlacement();
}

void CZR_VyrnCutterSettings::ResetMarkPlacement() {
  const MarkPlacement usual = GetTraits().markLayout->defaults.placement;
  if (m_marks) m_marks->SetPlacement(GetTraits().markPlacement.value_or(usual));
}

const Dialect& CZR_VyrnCutterSettings::GetDialect() const {
  const std::span<const LanguageRow> languages = GetTraits().languages;
  const auto chosen = std::ranges::find(languages, language, &LanguageRow::language);
  return chosen == languages.end() ? *GetTraits().dialect : *chosen->dialect;
}

MarkKind CZR_VyrnCutterSettings::GetMarkKind() const {
  const bool isAutomatic = m_marks && m_marks->GetValues().placement == MarkPlacement::ThreeTopAuto;
  return isAutomatic ? MarkKind::ByCutter : GetTraits().markKind;
}

bool CZR_VyrnCutterSettings::CanScore() const {
  return GetTraits().secondPressure || HasAny(GetTraits().dialogGroups, DialogGroups::ScorePressure);
}

void CZR_VyrnCutterSettings::TakeCutValues(const CZR_VyrnCutterSettings& from) {
  Copy<&V::cutMode, &V::afterCut, &V::advance, &V::separatePens, &V::useMat, &V::useSoftwareSpeed, &V::startsAtOnce,
       &V::ecraft>(from, *this);
  m_slots = from.m_slots;
  m_toolIndex = from.m_toolIndex;
  m_materials = from.m_materials;
  m_blades = from.m_blades;
  camera = from.camera;
  hasCut = from.hasCut;
  ForgetMissingPresets();
}

void CZR_VyrnCutterSettings::SetResolution(long steps) {
  nominalSteps = steps;
  stepsPerInch = {steps, steps};
}

Steps CZR_VyrnCutterSettings::GetStepsPerInch(bool isMatVertical) const {
  const bool isTurned = measuredOn == (isMatVertical ? MeasuredOn::HorizontalMat : MeasuredOn::VerticalMat);
  return isTurned ? Steps{stepsPerInch.y, stepsPerInch.x} : stepsPerInch;
}

long CZR_VyrnCutterSettings::GetCurveStep() const {
  return curveResolution == CurveResolution::Low ? 50 : curveResolution == CurveResolution::Normal ? 40 : 20;
}

long CZR_VyrnCutterSettings::GetJogStep(JogStep step) const {
  return std::array<long, 5>{2, 10, jogNormal, jogFast, 1016}[std::size_t(step)];  // an inch has 1016
}

std::vector<CZR_String> CZR_VyrnCutterSettings::ListToolSlots() const {
  std::vector<CZR_String> names(GetTraits().toolNames.begin(), GetTraits().toolNames.end());
  while (names.size() < m_slots.size()) names.push_back(std::to_string(names.size() + 1));
  return names;
}

bool CZR_VyrnCutterSettings::SelectTool(long slot) {
  if (ToSlot(slot) != slot) return false;
  m_toolIndex = slot;
  return true;
}

const Preset& CZR_VyrnCutterSettings::GetMaterialPreset(const Tool& tool) const {
  const Preset* const preset = GetMaterialPresets().FindByName(tool.materialPreset);
  return preset ? *preset : GetMaterialPresets().GetCustom(tool.holder);
}

const CZR_VyrnBladePreset& CZR_VyrnCutterSettings::GetBladePreset(const Tool& tool) const {
  const CZR_VyrnBladePresetManager& blades = GetBladePresets();
  const auto* const blade =
      tool.isBladeBuiltIn ? blades.FindBuiltInByName(tool.bladePreset) : blades.FindUserByName(tool.bladePreset);
  return blade ? *blade : blades.GetCustom(tool.holder);
}

// The blade is found by its name, else by the values that the tool has now. A preset's own offsets count before those
// of such a stand-in.
void CZR_VyrnCutterSettings::SetMaterialPreset(Tool& tool, const Preset& preset) const {
  tool.ApplyMaterialPreset(preset);
  if (!HasAny(preset.defined, PresetValues::Blade)) return;
  const CZR_VyrnBladePresetManager& blades = GetBladePresets();
  const CZR_VyrnBladePreset* blade = preset.bladeLocked ? blades.FindBuiltInByName(preset.blade) : nullptr;
  if (!blade) blade = blades.FindUserByName(preset.blade);
  if (!blade) {
    const bool byIndex = HasAny(preset.defined, PresetValues::BladeOffsetIndex | PresetValues::OvercutIndex);
    CZR_VyrnBladePreset like{.defined = byIndex ? BladeValues::OffsetIndex | BladeValues::OvercutIndex
                                                : BladeValues::Offset | BladeValues::Overcut};
    tool.StoreIntoBladePreset(like);
    blade = blades.FindPreset(like);
  }
  tool.SetBladePreset(blade && blade->type == preset.type ? *blade : blades.GetDefault(preset.type));
  tool.ApplyMaterialPreset(preset);  // again: the blade has brought lengths of its own
}

CZR_VyrnCutterSettings::Tool CZR_VyrnCutterSettings::GetToolWith(long slot, const Preset& preset) const {
  Tool tool = GetTool(slot, preset.type);
  const Preset* const named = GetMaterialPresets().FindPreset(preset);
  tool.materialPreset = kCustomPresetNames[tool.holder];
  if (named && !named->custom) SetMaterialPreset(tool, *named);
  if (!preset.HasOwnValues()) return tool;
  const Tool usual = tool;
  SetMaterialPreset(tool, preset);
  Limit(tool, usual, false);
  return tool;
}

// Limits the values to what the model can do, as they may come from somebody else's project. Values for which the model
// has no control become the usual ones, unless the tool has already worked on this model: then they came from a preset.
void CZR_VyrnCutterSettings::Limit(Tool& tool, const Tool& usual, bool wasCutHere) const {
  for (const ToolValue& value : kToolValues) {
    std::int64_t& number = tool.*value.tool;
    const auto [least, most] = GetRange(value.range);
    if (GetTraits().Shows(value) || (value.bit == PresetValues::SecondPressure && CanScore())) {
      number = std::clamp<std::int64_t>(number, least, most);
    } else if (!wasCutHere || number < 0 || number > most) {
      number = usual.*value.tool;
    }
  }
  for (double Tool::*const length : {&Tool::bladeOffset, &Tool::overcut})
    tool.*length = std::clamp(tool.*length, 0., ToDeviceX(Unit::Millimetre, kLongestBladeLength));
}

SliderRange CZR_VyrnCutterSettings::GetRange(ToolRange range) const {
  constexpr SliderRange kListed{1, 40};  // the speeds that the windows' lists have
  switch (range) {
    case ToolRange::Speeds:
      return HasAny(GetTraits().flags2, ModelFlags2::SpeedList) ? kListed : m_model->speeds;
    case ToolRange::Forces:
      return m_model->pressures;
    case ToolRange::Passes:
      return {1, 20};
    case ToolRange::Listed:
      return kListed;
    case ToolRange::Depths:
      return {1, GetDeepestDepth()};
    case ToolRange::Qualities:
      return {0, 1};
  }
  return {};
}

void CZR_VyrnCutterSettings::KeepCustomValues(const Tool& tool) {
  Preset& material = GetMaterialPresets().GetCustom(tool.holder);
  if (&GetMaterialPreset(tool) == &material) tool.StoreIntoMaterialPreset(material);
  CZR_VyrnBladePreset& blade = GetBladePresets().GetCustom(tool.holder);
  if (&GetBladePreset(tool) == &blade) tool.StoreIntoBladePreset(blade);
}

void CZR_VyrnCutterSettings::ForgetMissingPresets() {
  for (Slot& slot : m_slots) {
    for (Tool& tool : slot.tools) {
      if (const Preset* const preset = GetMaterialPresets().FindByName(tool.materialPreset)) {
        tool.materialPreset = preset->name;
      } else {
        tool.LeaveMaterialPreset();
      }
      const CZR_VyrnBladePreset& blade = GetBladePreset(tool);
      tool.bladePreset = blade.name;
      tool.isBladeBuiltIn = blade.locked;
      KeepCustomValues(tool);
    }
  }
}

bool CZR_VyrnCutterSettings::DeleteMaterialPreset(std::string_view name) {
  if (!GetMaterialPresets().DeletePreset(CZR_String(name))) return false;
  ForgetMissingPresets();
  return true;
}

bool CZR_VyrnCutterSettings::DeleteBladePreset(std::string_view name) {
  if (!GetBladePresets().DeletePreset(name)) return false;
  ForgetMissingPresets();
  return true;
}

std::vector<CZR_String> CZR_VyrnCutterSettings::ListBlades() const {
  std::vector<CZR_String> texts;
  for (const CZR_VyrnBladePreset* const blade : GetBladePresets().List()) {
    CZR_String& text = texts.emplace_back(blade->name);
    const bool isCustom = blade == &GetBladePresets().GetCustom(Preset::Cut);
    if (isCustom || blade->type == Preset::Draw || !GetTraits().bladeListShowsOffsets) continue;
    text = ZR_FormatText("%s (%.2f mm)", blade->name, FromDeviceX(Unit::Millimetre, double(blade->offset)));
  }
  return texts;
}

CZR_Path CZR_VyrnCutterSettings::GetPresetFile(const char* kind, const CZR_Path& folder) const {
  const CZR_String name = ZR_FormatText("%s_%s.xml", kind, m_model->presetName ? m_model->presetName : GetName());
  return CZR_Path().SetInFolder(ZR_AsFileName(name), folder);
}

void CZR_VyrnCutterSettings::LoadPresets(const CZR_Path& folder) {
  const auto find = [&](const char* kind) {
    const CZR_Path file = GetPresetFile(kind, folder);
    return file.FileExists() ? file : GetPresetFile(kind, folder.GetFolder());  // where earlier versions had them all
  };
  GetBladePresets().LoadXml(find("Blade"));
  GetMaterialPresets().LoadXml(find("Cut"));
}

WriteResult CZR_VyrnCutterSettings::SavePresets(const CZR_Path& folder) {
  const WriteResult blades = GetBladePresets().SaveXml(GetPresetFile("Blade", folder));
  const WriteResult materials = GetMaterialPresets().SaveXml(GetPresetFile("Cut", folder));
  return blades ? materials : blades;
}
