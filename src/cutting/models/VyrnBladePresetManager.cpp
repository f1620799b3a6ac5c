#include "cutting/models/VyrnBladePresetManager.h"

#include "core/text/Ascii.h"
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
  return ZR_MakePresetElement([&preset](CZR_XmlWriter& writer) {
    writer.WriteText("<preset").WriteAttribute("name", preset.name);
    for (const auto& field : kFields) field.Write(writer, preset);
    ZR_WritePresetType(writer, preset.type);
    writer.WriteText(" />\n");
  });
}

constexpr PresetFormat<Preset> kFormat{"blade_presets", ReadXml, ToElement};

}  // namespace

CZR_VyrnBladePresetManager::CZR_VyrnBladePresetManager(BladeValues custom) {
  for (const ToolKind type : {ToolKind::Cut, ToolKind::Draw}) {
    m_custom[type] = {kCustomPresetNames[type], type, custom};
  }
}

void CZR_VyrnBladePresetManager::AddPreset(const Preset& preset, bool makeDefault) {
  m_lists->builtIn.push_back(preset);
  if (makeDefault || m_lists->defaults[preset.type].empty()) m_lists->defaults[preset.type] = preset.name;
}

void CZR_VyrnBladePresetManager::InsertUserPreset(Preset preset) {
  if (FindUserByName(preset.name)) {
    for (preset.name += " *"; FindUserByName(preset.name);) preset.name += "*";
  }
  preset.locked = false;
  const auto isLater = [&](const Preset& each) { return ZR_IsBeforeNoCase(preset.name, each.name); };
  m_lists->user.insert(std::ranges::find_if(m_lists->user, isLater), preset);
  m_lists->isModified = true;
}

bool CZR_VyrnBladePresetManager::DeletePreset(std::string_view name) {
  const Preset* const preset = FindUserByName(name);
  if (!preset) return false;
  m_lists->user.erase(m_lists->user.begin() + (preset - m_lists->user.data()));
  return m_lists->isModified = true;
}

std::vector<const Preset*> CZR_VyrnBladePresetManager::List() const {
  std::vector<const Preset*> all;
  for (const Preset& preset : m_lists->builtIn) all.push_back(&preset);
  all.push_back(&m_custom[ToolKind::Cut]);
  for (const Preset& preset : m_lists->user) all.push_back(&preset);
  return all;
}

const Preset& CZR_VyrnBladePresetManager::GetDefault(ToolKind type) const {
  const Preset* const preset = FindBuiltInByName(m_lists->defaults[type]);
  return preset ? *preset : m_custom[type];
}

const Preset* CZR_VyrnBladePresetManager::FindBuiltInByName(std::string_view name) const {
  for (const auto list : std::initializer_list<std::span<const Preset>>{m_lists->builtIn, m_custom}) {
    if (const auto found = std::ranges::find(list, name, &Preset::name); found != list.end()) return &*found;
  }
  return nullptr;
}

const Preset* CZR_VyrnBladePresetManager::FindUserByName(std::string_view name) const {
  return ZR_FindUserPreset(m_lists->user, name);
}

const Preset* CZR_VyrnBladePresetManager::FindPreset(const Preset& like) const {
  const BladeValues holders = like.defined & (BladeValues::Holder1 | BladeValues::Holder2 | BladeValues::Holder3);
  const auto fits = [&](const Preset& each) {
    return each.type == like.type && (each.defined & holders) == holders &&
           std::ranges::all_of(kFields, [&](const auto& field) { return field.Matches(like, each); });
  };
  if (like.defined == BladeValues::None) return nullptr;
  for (const auto* list : {&m_lists->builtIn, &m_lists->user}) {
    if (const auto found = std::ranges::find_if(*list, fits); found != list->end()) return &*found;
  }
  return nullptr;
}

bool CZR_VyrnBladePresetManager::LoadXml(const CZR_Path& file) {
  return ZR_LoadUserPresets<Lists, Preset>(file, kFormat, *m_lists,
                                           [this](const Preset& preset) { InsertUserPreset(preset); });
}

WriteResult CZR_VyrnBladePresetManager::SaveXml(const CZR_Path& file) {
  return ZR_SaveUserPresets(file, kFormat, *m_lists);
}
