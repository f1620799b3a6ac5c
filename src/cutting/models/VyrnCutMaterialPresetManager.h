// Cutting values under a name: those that a model comes with, two that are edited freely, and the user's. Which one is
// chosen is each tool's own matter.
#pragma once

#include <memory>
#include <vector>

#include "core/files/Path.h"
#include "core/files/WriteResult.h"
#include "document/cut/VyrnCutMaterialPreset.h"

enum class PresetMode { All, Cut, Draw };

// Defines speed, pressure and move speed; the other speeds and the second pressure follow from them.
CZR_VyrnCutMaterialPreset ZR_MakeMaterialPreset(std::string_view name, long speed, long pressure, ToolKind type);

// What is handed out lasts until a preset is added or deleted. Copies share the lists, and have custom entries of their
// own.
class CZR_VyrnCutMaterialPresetManager {
 public:
  using Preset = CZR_VyrnCutMaterialPreset;

  explicit CZR_VyrnCutMaterialPresetManager(PresetValues custom);

  void AddPreset(const Preset& preset, bool makeDefault);  // built in; the first of its type is the default
  // From A to Z. A name that is taken gets asterisks. Null: it is that of a custom entry.
  const Preset* InsertUserPreset(Preset preset);
  bool DeletePreset(std::string_view name);  // the user's; false: there is none

  // Built in, the custom cut and draw entries, the user's. The mode does not hide the custom ones.
  std::vector<const Preset*> List(PresetMode mode = PresetMode::All) const;
  Preset& GetCustom(ToolKind type) { return m_custom[type != Preset::Cut]; }
  const Preset& GetCustom(ToolKind type) const { return m_custom[type != Preset::Cut]; }
  const Preset& GetDefault(ToolKind type) const;  // without one, the custom entry
  // Null: there is none.
  const Preset* FindByName(std::string_view name) const;
  const Preset* FindUserByName(std::string_view name) const;  // in any case
  const Preset* FindPreset(const Preset& like) const;         // what stands here for the preset of an object

  bool LoadXml(const CZR_Path& file);         // in place of the user's; false, and they stay: it has none
  WriteResult SaveXml(const CZR_Path& file);  // if they have changed; keeps what others have saved

 private:
  struct Lists {
    std::vector<Preset> builtIn{}, user{};
    CZR_String defaults[2];
    std::vector<std::string> saved{};  // as the file had them when it was last read or written
    bool isModified = false;
  };

  std::shared_ptr<Lists> m_lists = std::make_shared<Lists>();
  Preset m_custom[2];
};
