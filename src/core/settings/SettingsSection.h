// Settings that other folders hold, and that are kept in the same file: the list of cutters, and custom mats.
#pragma once

class CZR_PrefsManager;

class SettingsSection {
 public:
  virtual ~SettingsSection() = default;
  virtual void Load(const CZR_PrefsManager& prefs) = 0;
  virtual void Save(CZR_PrefsManager& prefs) = 0;
};
