// What the user has chosen in the whole program. A setting is a line in AppSettingsKeys.inc and a member of its name
// here; the main thread changes them.
#pragma once

#include "core/Unit.h"
#include "core/settings/PrefsManager.h"
#include "core/settings/ShareAccounts.h"
#include "core/settings/VyrnWorkspaceLayout.h"

struct AppSettingsValues {
#define BOOL(key, standard) bool key = standard;
#define INTEGER(key, standard) long key = standard;
#define REAL(key, standard) double key = standard;
#define TEXT(key, standard) CZR_String key = standard;
#define CHOICE(key, standard, ...) long key = standard;
#define COLOR(key, standard) CZR_Color key = standard;
#define PACKED(key, standard) CZR_Color key = standard;
#define UNIT(key, standard) Unit key = standard;
#include "core/settings/AppSettingsKeys.inc"

  CZR_String wi_val{};  // password of the local network service
  ShareAccounts share_accounts{};
  bool scale_stroke = false;                       // off at every start
  long grid_darkness = 90, subgrid_darkness = 82;  // percent; from the configuration file
  WindowFrame lstwnd_shape{}, lstwnd_work{};       // the shapes window and the main one; empty: not placed yet
  std::vector<CZR_String> favorite_fonts{};
  std::vector<CZR_VyrnWorkspaceLayout> workspaces{};

  // Of tools and their dialogs, only until the program ends.
  bool erase_inverse = false, spiral_clockwise = true, last_scale_proportions = false;
  double spiral_turns = 3, spiral_divergence = 1, spiral_inner_radius = 0;  // the last in inches
  int last_move_mode = 0, last_rotate_mode = 0, last_scale_mode = 0;
  double last_rotate_angle = 0, last_rotate_skew = 0;
};

// Settings that somebody else holds, in the same file: the cutter list, custom mats, recent files.
class SettingsSection {
 public:
  virtual ~SettingsSection() = default;
  virtual void Load(const CZR_PrefsManager& prefs) = 0;
  virtual void Save(CZR_PrefsManager& prefs) = 0;
};

class CZR_VyrnAppSettings : public AppSettingsValues {
 public:
  explicit CZR_VyrnAppSettings(const CZR_Path& file);

  void AddSection(SettingsSection& section);  // before Load; it lives as long as settings are saved
  void Load();                                // what the file lacks stays as it is
  bool Save();                                // false: not written; the next time tries again
  void LoadDefaults();                        // the saved workspaces stay

  // The language, in upper case; empty or "EN" is English. It is there from the start, and Load leaves it alone.
  CZR_String lang_code{};
  void ReadSetupLanguageFile(const CZR_Path& file);  // the installer's choice, "pt_br;" for PT-BR; deletes the file
  CZR_Path GetHelpFilePath(std::string_view name, const CZR_Path& folder) const;  // in that language, if there is one

  CZR_VyrnWorkspaceLayout* FindWorkspaceLayout(std::string_view name);
  void AddWorkspaceLayout(const CZR_VyrnWorkspaceLayout& layout);  // a new one becomes the current one
  void RemoveWorkspaceLayout(std::size_t index);

  long GetSvgDpi() const;
  double GetDxfImportFactor() const;

 private:
  void Store();

  CZR_PrefsManager m_prefs;
  std::vector<SettingsSection*> m_sections{};
};
CZR_VyrnAppSettings& ZR_AppSettings();
