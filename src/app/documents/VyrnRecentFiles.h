// The projects that were opened and saved last. They have a file of their own, which older versions read, too.
#pragma once

#include <functional>

#include "core/files/Path.h"

class CZR_VyrnRecentFiles {
 public:
  explicit CZR_VyrnRecentFiles(const CZR_Path& file) : m_file(file) {}

  const CZR_PathList& GetFiles();  // newest first, ten at most
  CZR_Path GetFolder();            // the folder of the newest; if that has gone, My Projects
  void Add(const CZR_Path& path);
  void Remove(const CZR_Path& path);
  void Clear();

 private:
  void Change(const std::function<void(CZR_PathList&)>& change);
  void Load();
  void Save() const;

  const CZR_Path m_file;
  CZR_PathList m_files{};
  bool m_isLoaded = false;
};
CZR_VyrnRecentFiles& ZR_RecentFiles();
