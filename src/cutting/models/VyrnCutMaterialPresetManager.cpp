#include "cutting/models/VyrnCutMaterialPresetManager.h"

#include "core/text/Ascii.h"
#include "cutting/models/PresetFile.h"
#include "cutting/models/VyrnBladePresetManager.h"

namespace {

using Preset = CZR_VyrnCutMaterialPreset;
using enum PresetValues;

// In the order of the file, where type and blade follow the first two, and a switch each of the other runs.
constexpr PresetField<Preset> kFields[] = {
    {"speed", Speed, &Preset::speed},
    {"pressure", Pressure, &Preset::pressure},
    {"bd", Passes, &Preset::passes},
    {"bo", BladeOffset, &Preset::bladeOffset},
    {"boi", BladeOffsetIndex, &Preset::bladeOffsetIndex},
    {"ov", Overcut, &Preset::overcut},
    {"ovi", OvercutIndex, &Preset::overcutIndex},
    {"qi", Quality, &Preset::quality},
    {"mc", MultiCut, &Preset::multiCut},
    {"szd", StartDepth, &Preset::startDepth},
    {"ezd", EndDepth, &Preset::endDepth},
    {"msp", MoveSpeed, &Preset::moveSpeed},
    {"prssc", SecondPressure, &Preset::secondPressure},
    {"plsp", PlungeSpeed, &Preset::plungeSpeed},
    {"lfsp", LiftSpeed, &Preset::liftSpeed},
};

Preset ReadXml(CZR_XmlElement element) {
  Preset preset{element.GetAttribute("name").GetText(), ZR_ReadPresetType(element)};
  for (const auto& field : kFields) field.Read(element, preset);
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
  for (const auto& field : kFields) {
    field.Write(writer, preset);
    if (field.bit == Pressure) ZR_WritePresetType(writer, preset.type);
    if (field.bit == Pressure && HasAny(preset.defined, Blade)) writer.WriteAttribute("h", preset.blade);
    if (field.bit == MultiCut && HasAny(preset.defined, Abt)) writer.WriteAttribute("abt", preset.abt);
  }
  if (HasAny(preset.defined, Crs)) writer.WriteAttribute("crs", preset.crs);
  writer.WriteText(" />\n");
}

std::string ToElement(const Preset& preset) {
  return ZR_MakePresetElement([&preset](CZR_XmlWriter& writer) { Write(writer, preset); });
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
          .passes = 1,
          .defined = Speed | Pressure | MoveSpeed};
}

CZR_VyrnCutMaterialPresetManager::CZR_VyrnCutMaterialPresetManager(PresetValues custom) {
  for (const ToolKind type : {Preset::Cut, Preset::Draw}) {
    m_custom[type] = {.name = kCustomPresetNames[type], .type = type, .defined = custom, .custom = true};
  }
}

void CZR_VyrnCutMaterialPresetManager::AddPreset(const Preset& preset, bool makeDefault) {
  m_lists->builtIn.push_back(preset);
  if (makeDefault || m_lists->defaults[preset.type].empty()) m_lists->defaults[preset.type] = preset.name;
}

const Preset* CZR_VyrnCutMaterialPresetManager::InsertUserPreset(Preset preset) {
  if (const Preset* const taken = FindByName(preset.name)) {
    if (taken->custom) return nullptr;
    for (preset.name += " *"; FindByName(preset.name);) preset.name += "*";
  }
  preset.locked = preset.custom = false;
  m_lists->isModified = true;
  return &*m_lists->user.insert(std::ranges::upper_bound(m_lists->user, preset.name, ZR_IsBeforeNoCase, &Preset::name),
                                preset);
}

bool CZR_VyrnCutMaterialPresetManager::DeletePreset(std::string_view name) {
  if (std::erase_if(m_lists->user, [name](const Preset& each) { return each.name == name; }) == 0) return false;
  return m_lists->isModified = true;
}

std::vector<const Preset*> CZR_VyrnCutMaterialPresetManager::List(PresetMode mode) const {
  std::vector<const Preset*> all;
  const auto add = [&](std::span<const Preset> list) {
    for (const Preset& preset : list) {
      const PresetMode its = preset.type == Preset::Cut ? PresetMode::Cut : PresetMode::Draw;
      if (preset.custom || mode == PresetMode::All || mode == its) all.push_back(&preset);
    }
  };
  add(m_lists->builtIn);
  add(m_custom);
  add(m_lists->user);
  return all;
}

const Preset& CZR_VyrnCutMaterialPresetManager::GetDefault(ToolKind type) const {
  const Preset* const preset = FindByName(m_lists->defaults[type]);
  return preset ? *preset : m_custom[type];
}

const Preset* CZR_VyrnCutMaterialPresetManager::FindByName(std::string_view name) const {
  for (const auto list : std::initializer_list<std::span<const Preset>>{m_lists->builtIn, m_custom, m_lists->user}) {
    if (const auto found = std::ranges::find(list, name, &Preset::name); found != list.end()) return &*found;
  }
  return nullptr;
}

const Preset* CZR_VyrnCutMaterialPresetManager::FindUserByName(std::string_view name) const {
  return ZR_FindUserPreset(m_lists->user, name);
}

// No two have one name, so the values need not be asked: they may have been edited since the object got its copy.
const Preset* CZR_VyrnCutMaterialPresetManager::FindPreset(const Preset& like) const {
  const Preset* const named = FindByName(like.name);
  return named && named->type == like.type ? named : nullptr;
}

bool CZR_VyrnCutMaterialPresetManager::LoadXml(const CZR_Path& file) {
  return ZR_LoadUserPresets<Lists, Preset>(file, kFormat, *m_lists,
                                           [this](const Preset& preset) { InsertUserPreset(preset); });
}

WriteResult CZR_VyrnCutMaterialPresetManager::SaveXml(const CZR_Path& file) {
  return ZR_SaveUserPresets(file, kFormat, *m_lists);
}
