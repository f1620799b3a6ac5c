// What the user has chosen in the whole program: all groups of settings, and how they are kept. Who only reads or
// changes some includes their group.
#pragma once

#include "core/settings/PrefsManager.h"
#include "core/settings/SettingsSection.h"
#include "core/settings/ShareAccounts.h"
#include "core/settings/VyrnWorkspaceLayout.h"
#include "core/settings/groups/FileSettings.h"
#include "core/settings/groups/GeneralSettings.h"
#include "core/settings/groups/MatSettings.h"
#include "core/settings/groups/PreviewSettings.h"
#include "core/settings/groups/ToolSettings.h"
#include "core/settings/groups/ViewSettings.h"

struct AppSettingsValues : GeneralSettings, ViewSettings, MatSettings, ToolSettings, FileSettings, PreviewSettings {
#define KEYS "core/settings/AppSettingsKeys.inc"
#include "core/settings/groups/Members.inc"

  CZR_String wi_val{};  // password of the local network service
  ShareAccounts share_accounts{};
  WindowFrame lstwnd_shape{}, lstwnd_work{};  // the shapes window and the main one; empty: not placed yet
  std::vector<CZR_String> favorite_fonts{};
  std::vector<CZR_VyrnWorkspaceLayout> workspaces{};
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

 private:
  void Store();

  CZR_PrefsManager m_prefs;
  std::vector<SettingsSection*> m_sections{};
};
CZR_VyrnAppSettings& ZR_AppSettings();
