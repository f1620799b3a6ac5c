// The folders that the program keeps its own and the user's files in, a row each.
#pragma once

#include <array>

#include "core/files/Path.h"

enum class AppFolder {
  User,    // in the user's documents; most others are in it
  Shared,  // for all users of the machine
  Assets,  // working copies of pictures and patterns: of this run alone
  Logs,
  MyProjects,
  MyDesigns,
  MyFonts,
  MyPatterns,
  MyMats,
  DesignDownloads,
  PatternDownloads,
  FontDownloads,
  ProjectDownloads,
  Pens,
  Palettes,
  Mats,
  Gradients,
  LineStyles,
  Presets,
  EngravePresets,
  CutPlugins,
  Data,  // the library's index, and files by which the support switches something
  Favorites,
  Edition,  // what this program alone keeps: the configuration file and the next four
  Prefs,
  Recovery,
  Recent,
  Spool,
  Count
};

class CZR_VyrnAppFolders {
 public:
  CZR_VyrnAppFolders();  // from where the desktop keeps the user's documents

  const CZR_Path& operator[](AppFolder folder) const { return m_paths[static_cast<std::size_t>(folder)]; }
  bool CreateFolders() const;  // false: not all are there
  // Deletes the assets of runs that have ended, unless they are still needed.
  void DeleteStaleAssetFolders(bool (*isNeeded)(const CZR_String& run) = nullptr) const;

 private:
  std::array<CZR_Path, static_cast<std::size_t>(AppFolder::Count)> m_paths{};
};

const CZR_VyrnAppFolders& GetAppFolders();
