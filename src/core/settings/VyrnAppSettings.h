// What the user has chosen in the whole program: all groups of settings, and how they are kept. Who only reads or
// changes some includes their group.
#pragma once

#include "core/settings/PrefsManager.h"
#include "core/settings/SettingsSection.h"
#include "core/settings/ShareAccounts.h"
#include "core/settings/groups/ArrangeSettings.h"
#include "core/settings/groups/ColorSettings.h"
#include "core/settings/groups/FileSettings.h"
#include "core/settings/groups/GeneralSettings.h"
#include "core/settings/groups/LanguageSettings.h"
#include "core/settings/groups/MatSettings.h"
#include "core/settings/groups/OutlineSettings.h"
#include "core/settings/groups/PageSettings.h"
#include "core/settings/groups/PreviewSettings.h"
#include "core/settings/groups/ToolSettings.h"
#include "core/settings/groups/ViewSettings.h"
#include "core/settings/groups/WindowSettings.h"

struct AppSettingsValues : GeneralSettings,
                           ViewSettings,
                           MatSettings,
                           PageSettings,
                           ToolSettings,
                           ArrangeSettings,
                           OutlineSettings,
                           ColorSettings,
                           FileSettings,
                           PreviewSettings,
                           WindowSettings,
                           AccountSettings {
#define KEYS "core/settings/AppSettingsKeys.inc"
#include "core/settings/groups/Members.inc"

  // The password of the local network service. No key of the lists above, as it is stored encrypted.
  CZR_String wi_val{};
};

class CZR_VyrnAppSettings : public AppSettingsValues, public LanguageSettings {
 public:
  explicit CZR_VyrnAppSettings(const CZR_Path& file);

  void AddSection(SettingsSection& section);  // before Load; it lives as long as settings are saved
  void Load();                                // what the file lacks stays as it is
  WriteResult Save();                         // not written: the next time tries again
  void LoadDefaults();                        // the saved workspaces stay

 private:
  void Store();

  CZR_PrefsManager m_prefs;
  std::vector<SettingsSection*> m_sections{};
};
CZR_VyrnAppSettings& ZR_AppSettings();
