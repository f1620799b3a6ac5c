// Settings that somebody else holds, in the same file: the cutter list and custom mats.
#pragma once

class CZR_PrefsManager;

class SettingsSection {
 public:
  virtual ~SettingsSection() = default;
  virtual void Load(const CZR_PrefsManager& prefs) = 0;
  virtual void Save(CZR_PrefsManager& prefs) = 0;
};
