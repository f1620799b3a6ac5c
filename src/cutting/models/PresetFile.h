// The files of the user's material and blade presets: a list of named elements with whole numbers.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "core/text/StrictNumber.h"
#include "core/xml/XmlReader.h"
#include "core/xml/XmlWriter.h"
#include "document/cut/VyrnCutMaterialPreset.h"

// False, and nothing is read: there is no such list in it.
bool ZR_ReadPresetFile(const CZR_Path& file, std::string_view list, const std::function<void(CZR_XmlElement)>& read);

// Presets as their elements in the file.
using PresetElements = std::vector<std::string>;
std::string ZR_MakePresetElement(const std::function<void(CZR_XmlWriter&)>& write);
// Several programs may do so: what others have added or deleted since `saved` holds, too. `saved` becomes `ours`.
// read: how we would write an element that is in the file.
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

  void Read(CZR_XmlElement element, Preset& preset) const {  // rubbish defines nothing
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

// Lists: what a manager of presets holds: `user`, `saved` as the file had them last, and whether they are `isModified`.

// In place of the user's. False, and they stay: there is no such list in the file.
template <class Lists, class Preset>
bool ZR_LoadUserPresets(const CZR_Path& file, const PresetFormat<Preset>& format, Lists& lists,
                        const std::function<void(const Preset&)>& insert) {
  std::vector<Preset> presets;
  const auto take = [&](CZR_XmlElement element) { presets.push_back(format.read(element)); };
  if (!ZR_ReadPresetFile(file, format.list, take)) return false;
  lists.user.clear();
  lists.saved.clear();
  for (const Preset& preset : presets) {
    lists.saved.push_back(format.toElement(preset));
    insert(preset);
  }
  lists.isModified = false;
  return true;
}

template <class Lists, class Preset>
WriteResult ZR_SaveUserPresets(const CZR_Path& file, const PresetFormat<Preset>& format, Lists& lists) {
  if (!lists.isModified) return {};
  PresetElements ours;
  for (const Preset& preset : lists.user) ours.push_back(format.toElement(preset));
  const WriteResult result =
      ZR_MergeIntoPresetFile(file, format.list, lists.saved, std::move(ours),
                             [&](CZR_XmlElement element) { return format.toElement(format.read(element)); });
  lists.isModified = !result;
  return result;
}

template <class Preset>
const Preset* ZR_FindUserPreset(const std::vector<Preset>& user, std::string_view name) {  // in any case
  const auto found = std::ranges::find_if(user, [&](const Preset& each) { return ZR_IsEqualNoCase(each.name, name); });
  return found == user.end() ? nullptr : &*found;
}
