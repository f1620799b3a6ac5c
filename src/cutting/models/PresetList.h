// Presets under their names: those that a model comes with, one of each kind that is edited freely, and the user's,
// which a file keeps.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "core/files/Path.h"
#include "core/files/WriteResult.h"
#include "document/cut/VyrnCutMaterialPreset.h"

template <class Preset>
struct PresetFormat;

// Pointers to presets are valid until one is added or deleted. Copies share the lists, and have custom entries of their
// own.
template <class Preset>
class PresetList {
 public:
  void AddPreset(const Preset& preset, bool makeDefault);  // a built-in preset; the first of its type is the default
  // Lists are sorted from A to Z. A preset whose name is taken gets asterisks behind it.
  virtual const Preset* InsertUserPreset(Preset preset) = 0;
  bool DeletePreset(std::string_view name);  // the user's; false: there is none

  Preset& GetCustom(ToolKind type) { return m_custom[type != ToolKind::Cut]; }
  const Preset& GetCustom(ToolKind type) const { return m_custom[type != ToolKind::Cut]; }
  const Preset& GetDefault(ToolKind type) const;  // without one, the custom entry
  // Null: there is none.
  const Preset* FindBuiltInByName(std::string_view name) const;  // the custom entries, too
  const Preset* FindUserByName(std::string_view name) const;     // in any case

  bool LoadXml(const CZR_Path& file);  // replaces the user's presets; false: the file has none, and they stay
  // Saves the user's presets if they have changed, and keeps what other programs have saved.
  WriteResult SaveXml(const CZR_Path& file);

 protected:
  struct Lists {
    std::vector<Preset> builtIn{}, user{};
    CZR_String defaults[2];
    std::vector<std::string> saved{};  // as the file had them when it was last read or written
    bool isModified = false;
  };

  explicit PresetList(const PresetFormat<Preset>& format) : m_format(&format) {}
  PresetList(const PresetList&) = default;
  PresetList& operator=(const PresetList&) = default;
  ~PresetList() = default;
  const Preset* Insert(Preset preset, const std::function<bool(std::string_view name)>& isTaken);

  std::shared_ptr<Lists> m_lists = std::make_shared<Lists>();
  Preset m_custom[2];

 private:
  const PresetFormat<Preset>* m_format;
};
