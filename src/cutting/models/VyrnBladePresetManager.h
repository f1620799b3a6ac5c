// Blades and pens under a name: those that a model comes with, one of each kind that is edited freely, and the user's.
#pragma once

#include <memory>
#include <vector>

#include "core/Flags.h"
#include "core/files/Path.h"
#include "core/files/WriteResult.h"
#include "document/cut/VyrnCutMaterialPreset.h"

inline constexpr const char* kCustomPresetNames[] = {"< Custom Cut Preset >", "< Custom Draw Preset >"};  // by type

enum class BladeValues : unsigned {
  None = 0,
  Offset = 0x1,
  Overcut = 0x2,
  OffsetIndex = 0x4,  // places in the model's lists instead of steps
  OvercutIndex = 0x8,
  Automatic = 0x40,  // the cutter sets its depth; this and the holders are not saved
  Holder1 = 0x80,
  Holder2 = 0x100,
  Holder3 = 0x200,
};

struct CZR_VyrnBladePreset {
  CZR_String name{};
  ToolKind type = ToolKind::Cut;
  BladeValues defined = BladeValues::None;
  std::int64_t offset = 0, offsetIndex = 0, overcut = 0, overcutIndex = 0;
  bool locked = true;  // built in, or custom
};

// What is handed out lasts until a preset is added or deleted. Copies share the lists, and have custom entries of their
// own.
class CZR_VyrnBladePresetManager {
 public:
  explicit CZR_VyrnBladePresetManager(BladeValues custom);

  void AddPreset(const CZR_VyrnBladePreset& preset,
                 bool makeDefault);                   // built in; the first of its type is the default
  void InsertUserPreset(CZR_VyrnBladePreset preset);  // from A to Z; a name that is taken gets asterisks
  bool DeletePreset(std::string_view name);           // the user's; false: there is none

  std::vector<const CZR_VyrnBladePreset*> List() const;  // built in, the custom cut entry, the user's
  CZR_VyrnBladePreset& GetCustom(ToolKind type) { return m_custom[type != ToolKind::Cut]; }
  const CZR_VyrnBladePreset& GetCustom(ToolKind type) const { return m_custom[type != ToolKind::Cut]; }
  const CZR_VyrnBladePreset& GetDefault(ToolKind type) const;  // without one, the custom entry
  // Null: there is none.
  const CZR_VyrnBladePreset* FindBuiltInByName(std::string_view name) const;     // the custom entries, too
  const CZR_VyrnBladePreset* FindUserByName(std::string_view name) const;        // in any case
  const CZR_VyrnBladePreset* FindPreset(const CZR_VyrnBladePreset& like) const;  // by its type and what it defines

  bool LoadXml(const CZR_Path& file);         // in place of the user's; false, and they stay: it has none
  WriteResult SaveXml(const CZR_Path& file);  // if they have changed; keeps what others have saved

 private:
  struct Lists {
    std::vector<CZR_VyrnBladePreset> builtIn{}, user{};
    CZR_String defaults[2];
    std::vector<std::string> saved{};  // as the file had them when it was last read or written
    bool isModified = false;
  };

  std::shared_ptr<Lists> m_lists = std::make_shared<Lists>();
  CZR_VyrnBladePreset m_custom[2];
};
