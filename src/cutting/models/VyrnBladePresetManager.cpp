#include "cutting/models/VyrnBladePresetManager.h"

#include "cutting/models/PresetFile.h"

namespace {

using Preset = CZR_VyrnBladePreset;

constexpr PresetField<Preset> kFields[] = {
    {"bo", BladeValues::Offset, &Preset::offset},
    {"boi", BladeValues::OffsetIndex, &Preset::offsetIndex},
    {"ov", BladeValues::Overcut, &Preset::overcut},
    {"ovi", BladeValues::OvercutIndex, &Preset::overcutIndex},
};

Preset ReadXml(CZR_XmlElement element) {
  Preset preset{element.GetAttribute("name").GetText(), ZR_ReadPresetType(element)};
  for (const auto& field : kFields) field.Read(element, preset);
  return preset;
}

std::string ToElement(const Preset& preset) {
  return ZR_MakeElement([&preset](CZR_XmlWriter& writer) {
    writer.WriteText("<preset").WriteAttribute("name", preset.name);
    for (const auto& field : kFields) field.Write(writer, preset);
    ZR_WritePresetType(writer, preset.type);
    writer.WriteText(" />\n");
  });
}

constexpr PresetFormat<Preset> kFormat{"blade_presets", ReadXml, ToElement};

}  // namespace

CZR_VyrnBladePresetManager::CZR_VyrnBladePresetManager(BladeValues custom) : PresetList(kFormat) {
  for (const ToolKind type : {ToolKind::Cut, ToolKind::Draw}) {
    m_custom[type] = {kCustomPresetNames[type], type, custom};
  }
}

const Preset* CZR_VyrnBladePresetManager::InsertUserPreset(Preset preset) {
  return Insert(std::move(preset), [this](std::string_view name) { return FindUserByName(name) != nullptr; });
}

std::vector<const Preset*> CZR_VyrnBladePresetManager::List() const {
  std::vector<const Preset*> all;
  for (const Preset& preset : m_lists->builtIn) all.push_back(&preset);
  all.push_back(&m_custom[ToolKind::Cut]);
  for (const Preset& preset : m_lists->user) all.push_back(&preset);
  return all;
}

const Preset* CZR_VyrnBladePresetManager::FindPreset(const Preset& like) const {
  const auto fits = [&](const Preset& each) {
    return each.type == like.type &&
           std::ranges::all_of(kFields, [&](const auto& field) { return field.Matches(like, each); });
  };
  if (like.defined == BladeValues::None) return nullptr;
  for (const auto* list : {&m_lists->builtIn, &m_lists->user}) {
    if (const auto found = std::ranges::find_if(*list, fits); found != list->end()) return &*found;
  }
  return nullptr;
}

template class PresetList<CZR_VyrnBladePreset>;
