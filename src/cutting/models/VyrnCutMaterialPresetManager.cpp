#include "cutting/models/VyrnCutMaterialPresetManager.h"

#include "cutting/models/PresetFile.h"
#include "cutting/models/VyrnCutterSettingsToolData.h"

namespace {

using Preset = CZR_VyrnCutMaterialPreset;
using enum PresetValues;

constexpr PresetField<Preset> kLengths[] = {
    {"bo", BladeOffset, &Preset::bladeOffset},
    {"boi", BladeOffsetIndex, &Preset::bladeOffsetIndex},
    {"ov", Overcut, &Preset::overcut},
    {"ovi", OvercutIndex, &Preset::overcutIndex},
};

constexpr PresetField<Preset> FieldOf(const ToolValue& value) { return {value.inPresets, value.bit, value.preset}; }

Preset ReadXml(CZR_XmlElement element) {
  Preset preset{element.GetAttribute("name").GetText(), ZR_ReadPresetType(element)};
  for (const ToolValue& value : kToolValues) FieldOf(value).Read(element, preset);
  for (const auto& length : kLengths) length.Read(element, preset);
  const auto take = [&](const char* name, PresetValues bit) {
    const CZR_XmlElement attribute = element.GetAttribute(name);
    if (attribute) preset.defined |= bit;
    return attribute;
  };
  preset.blade = take("h", Blade).GetText();
  preset.abt = take("abt", Abt).GetBool();
  preset.crs = take("crs", Crs).GetBool();
  return preset;
}

void Write(CZR_XmlWriter& writer, const Preset& preset) {
  writer.WriteText("<preset").WriteAttribute("name", preset.name);
  for (const ToolValue& value : kToolValuesBy<&ToolValue::placeInPresets>) {
    FieldOf(value).Write(writer, preset);
    if (value.bit == Pressure) ZR_WritePresetType(writer, preset.type);
    if (value.bit == Pressure && HasAny(preset.defined, Blade)) writer.WriteAttribute("h", preset.blade);
    if (value.bit == BladeDepth) {
      for (const auto& length : kLengths) length.Write(writer, preset);
    }
    if (value.bit == MultiCut && HasAny(preset.defined, Abt)) writer.WriteAttribute("abt", preset.abt);
  }
  if (HasAny(preset.defined, Crs)) writer.WriteAttribute("crs", preset.crs);
  writer.WriteText(" />\n");
}

std::string ToElement(const Preset& preset) {
  return ZR_MakeElement([&preset](CZR_XmlWriter& writer) { Write(writer, preset); });
}

constexpr PresetFormat<Preset> kFormat{"cut_material_presets", ReadXml, ToElement};

}  // namespace

Preset ZR_MakeMaterialPreset(std::string_view name, long speed, long pressure, ToolKind type) {
  return {.name = CZR_String(name),
          .type = type,
          .pressure = pressure,
          .secondPressure = pressure * 6 / 10,
          .speed = speed,
          .moveSpeed = speed,
          .plungeSpeed = speed,
          .liftSpeed = speed,
          .bladeDepth = 1,
          .defined = Speed | Pressure | MoveSpeed};
}

CZR_VyrnCutMaterialPresetManager::CZR_VyrnCutMaterialPresetManager(PresetValues custom) : PresetList(kFormat) {
  for (const ToolKind type : {Preset::Cut, Preset::Draw}) {
    m_custom[type] = {.name = kCustomPresetNames[type], .type = type, .defined = custom, .custom = true};
  }
}

const Preset* CZR_VyrnCutMaterialPresetManager::InsertUserPreset(Preset preset) {
  if (const Preset* const taken = FindByName(preset.name); taken && taken->custom) return nullptr;
  preset.custom = false;
  return Insert(std::move(preset), [this](std::string_view name) { return FindByName(name) != nullptr; });
}

std::vector<const Preset*> CZR_VyrnCutMaterialPresetManager::List(PresetMode mode) const {
  std::vector<const Preset*> all;
  const auto add = [&](std::span<const Preset> list) {
    for (const Preset& preset : list) {
      const PresetMode fitting = preset.type == Preset::Cut ? PresetMode::Cut : PresetMode::Draw;
      if (preset.custom || mode == PresetMode::All || mode == fitting) all.push_back(&preset);
    }
  };
  add(m_lists->builtIn);
  add(m_custom);
  add(m_lists->user);
  return all;
}

const Preset* CZR_VyrnCutMaterialPresetManager::FindByName(std::string_view name) const {
  if (const Preset* const preset = FindBuiltInByName(name)) return preset;
  const auto found = std::ranges::find(m_lists->user, name, &Preset::name);
  return found == m_lists->user.end() ? nullptr : &*found;
}

// No two have one name, so the values need not be asked: they may have been edited since the object got its copy.
const Preset* CZR_VyrnCutMaterialPresetManager::FindPreset(const Preset& like) const {
  const Preset* const named = FindByName(like.name);
  return named && named->type == like.type ? named : nullptr;
}

template class PresetList<CZR_VyrnCutMaterialPreset>;
