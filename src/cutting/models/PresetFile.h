// The files of the user's material and blade presets: a list of named elements with whole numbers.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "core/text/Ascii.h"
#include "core/text/StrictNumber.h"
#include "core/xml/XmlReader.h"
#include "core/xml/XmlWriter.h"
#include "cutting/models/PresetList.h"

// Calls `read` for each preset of that list. False: the file has no such list.
bool ZR_ReadPresetFile(const CZR_Path& file, std::string_view list, const std::function<void(CZR_XmlElement)>& read);

// Presets as their elements in the file.
using PresetElements = std::vector<std::string>;
std::string ZR_MakeElement(const std::function<void(CZR_XmlWriter&)>& write);  // what it writes, as text
// Saves `ours`, and keeps what other running programs have added or deleted in the file since `saved`, which becomes
// `ours`. `read` gives an element of the file as we would write it.
WriteResult ZR_MergeIntoPresetFile(const CZR_Path& file, std::string_view list, PresetElements& saved,
                                   PresetElements ours, const std::function<std::string(CZR_XmlElement)>& read);

ToolKind ZR_ReadPresetType(CZR_XmlElement preset);
void ZR_WritePresetType(CZR_XmlWriter& writer, ToolKind type);

// A value that a preset may define.
template <class Preset>
struct PresetField {
  const char* name;
  decltype(Preset::defined) bit;
  std::int64_t Preset::*value;

  void Read(CZR_XmlElement element, Preset& preset) const {  // what is no number is not defined
    const std::optional<double> number = ZR_ReadStrictNumber(element.GetAttribute(name).GetText());
    if (!number || *number < 0 || *number > 1e6) return;
    preset.*value = std::int64_t(*number);
    preset.defined |= bit;
  }
  void Write(CZR_XmlWriter& writer, const Preset& preset) const {
    if (HasAny(preset.defined, bit)) writer.WriteAttribute(name, preset.*value);
  }
  bool Matches(const Preset& wanted, const Preset& preset) const {
    return !HasAny(wanted.defined, bit) || wanted.*value == preset.*value;
  }
};

// What such a file calls its list, and how one preset is read and made an element.
template <class Preset>
struct PresetFormat {
  std::string_view list;
  Preset (*read)(CZR_XmlElement element);
  std::string (*toElement)(const Preset& preset);
};

template <class Preset>
void PresetList<Preset>::AddPreset(const Preset& preset, bool makeDefault) {
  m_lists->builtIn.push_back(preset);
  if (makeDefault || m_lists->defaults[preset.type].empty()) m_lists->defaults[preset.type] = preset.name;
}

template <class Preset>
const Preset* PresetList<Preset>::Insert(Preset preset, const std::function<bool(std::string_view)>& isTaken) {
  if (isTaken(preset.name)) {
    for (preset.name += " *"; isTaken(preset.name);) preset.name += "*";
  }
  preset.locked = false;
  m_lists->isModified = true;
  std::vector<Preset>& user = m_lists->user;
  return &*user.insert(std::ranges::upper_bound(user, preset.name, ZR_IsBeforeNoCase, &Preset::name), preset);
}

template <class Preset>
bool PresetList<Preset>::DeletePreset(std::string_view name) {
  if (std::erase_if(m_lists->user, [name](const Preset& each) { return each.name == name; }) == 0) return false;
  m_lists->isModified = true;
  return true;
}

template <class Preset>
const Preset& PresetList<Preset>::GetDefault(ToolKind type) const {
  const Preset* const preset = FindBuiltInByName(m_lists->defaults[type]);
  return preset ? *preset : m_custom[type];
}

template <class Preset>
const Preset* PresetList<Preset>::FindBuiltInByName(std::string_view name) const {
  for (const auto list : std::initializer_list<std::span<const Preset>>{m_lists->builtIn, m_custom}) {
    if (const auto found = std::ranges::find(list, name, &Preset::name); found != list.end()) return &*found;
  }
  return nullptr;
}

template <class Preset>
const Preset* PresetList<Preset>::FindUserByName(std::string_view name) const {
  const auto isIt = [name](const Preset& each) { return ZR_IsEqualNoCase(each.name, name); };
  const auto found = std::ranges::find_if(m_lists->user, isIt);
  return found == m_lists->user.end() ? nullptr : &*found;
}

template <class Preset>
bool PresetList<Preset>::LoadXml(const CZR_Path& file) {
  std::vector<Preset> presets;
  const auto take = [&](CZR_XmlElement element) { presets.push_back(m_format->read(element)); };
  if (!ZR_ReadPresetFile(file, m_format->list, take)) return false;
  m_lists->user.clear();
  m_lists->saved.clear();
  for (const Preset& preset : presets) {
    m_lists->saved.push_back(m_format->toElement(preset));
    InsertUserPreset(preset);
  }
  m_lists->isModified = false;
  return true;
}

template <class Preset>
WriteResult PresetList<Preset>::SaveXml(const CZR_Path& file) {
  if (!m_lists->isModified) return {};
  PresetElements ours;
  for (const Preset& preset : m_lists->user) ours.push_back(m_format->toElement(preset));
  const WriteResult result =
      ZR_MergeIntoPresetFile(file, m_format->list, m_lists->saved, std::move(ours),
                             [this](CZR_XmlElement element) { return m_format->toElement(m_format->read(element)); });
  m_lists->isModified = !result;
  return result;
}
