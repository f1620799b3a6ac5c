// Cutters by the names of their makers, one of them the current one: what this edition offers, and what the user has.
#pragma once

#include <optional>
#include <span>
#include <vector>

#include "core/files/Path.h"
#include "core/files/WriteResult.h"
#include "core/settings/SettingsSection.h"
#include "cutting/models/CutterCatalogue.h"

struct UnsavedFile {
  CZR_Path file;  // the file that could not be written, or its folder
  WriteResult why;
};

// The cutters are not owned.
class CZR_VyrnCutterList {
 public:
  std::span<CZR_VyrnCutter* const> GetCutters() const { return m_cutters; }
  CZR_VyrnCutter* GetCurrent() const { return m_current; }  // null: none was chosen
  CZR_VyrnCutter* GetAt(std::size_t index) const { return index < m_cutters.size() ? m_cutters[index] : nullptr; }
  bool SetCurrent(CZR_VyrnCutter* cutter);  // null: none; false: it is not in the list
  bool Contains(const CZR_VyrnCutter& cutter) const;

  bool AddUnique(CZR_VyrnCutter& cutter);           // by name, where case does not count; false: it is there already
  bool RemoveCutter(const CZR_VyrnCutter& cutter);  // the first one that stays becomes the current one
  void Clear();

  CZR_VyrnCutter* FindByCompany(std::string_view company) const;  // in any case; null: none
  CZR_VyrnCutter* FindById(int id, int family = -1) const;        // -1: any
  CZR_VyrnCutter* FindByShortName(std::string_view name) const;

  // Saves those of the cutters that were used. None: all are saved.
  std::optional<UnsavedFile> SavePrefsAndPresets() const;

 private:
  std::vector<CZR_VyrnCutter*> m_cutters;
  CZR_VyrnCutter* m_current = nullptr;
};

// The user's cutters; they come out of the catalogue and are kept in the settings.
class UserCutters : public CZR_VyrnCutterList, public SettingsSection {
 public:
  explicit UserCutters(const CZR_VyrnCutterList& catalogue) : m_catalogue(catalogue) {}

  void CopyBundleCutters();  // all of the catalogue; the first cutter becomes the current one
  // "Init_Cutter.xml": the installer's choice. It is taken once: the file goes away. False: there was none.
  bool ReadInitCutterXml(const CZR_Path& file);

  void Load(const CZR_PrefsManager& prefs) override;
  void Save(CZR_PrefsManager& prefs) override;

 private:
  const CZR_VyrnCutterList& m_catalogue;
};

CZR_VyrnCutterList& ZR_CutterCatalogue();  // filled at start, by the installer's bundle
UserCutters& ZR_UserCutters();
void AddInstallerBundleCutters(CZR_VyrnCutterList& list);  // at start, all that this edition offers
