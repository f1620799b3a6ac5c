#include "app/documents/RecentFiles.h"

#include <spdlog/spdlog.h>

#include "core/files/VyrnAppFolders.h"
#include "core/xml/XmlReader.h"
#include "core/xml/XmlWriter.h"

static constexpr std::size_t kMostFiles = 10;

CZR_VyrnRecentFiles& ZR_RecentFiles() {
  static CZR_VyrnRecentFiles files(CZR_Path().SetInFolder("RecentProjects.dat", GetAppFolders()[AppFolder::Recent]));
  return files;
}

const CZR_PathList& CZR_VyrnRecentFiles::GetFiles() {
  if (!m_isLoaded) Load();
  return m_files;
}

CZR_Path CZR_VyrnRecentFiles::GetFolder() {
  const CZR_Path folder = GetFiles().empty() ? CZR_Path() : m_files.front().GetFolder();
  return folder.IsDirectory() ? folder : GetAppFolders()[AppFolder::MyProjects];
}

void CZR_VyrnRecentFiles::Add(const CZR_Path& path) {
  if (!GetFiles().empty() && m_files.front() == path) return;
  std::erase(m_files, path);
  m_files.insert(m_files.begin(), path);
  if (m_files.size() > kMostFiles) m_files.resize(kMostFiles);
  Save();
}

void CZR_VyrnRecentFiles::Remove(const CZR_Path& path) {
  if (!m_isLoaded) Load();
  if (std::erase(m_files, path) > 0) Save();
}

void CZR_VyrnRecentFiles::RemoveMissing() {
  if (!m_isLoaded) Load();
  if (std::erase_if(m_files, [](const CZR_Path& path) { return !path.FileExists(); }) > 0) Save();
}

void CZR_VyrnRecentFiles::Clear() {
  m_isLoaded = true;
  m_files.clear();
  Save();
}

void CZR_VyrnRecentFiles::Load() {
  m_isLoaded = true;
  CZR_XmlReader reader;
  if (!reader.ParseFile(m_file)) return;
  for (const CZR_XmlElement& list : reader.GetRootElement().GetChildren()) {
    if (list.GetName() != "recent_projects") continue;
    for (const CZR_XmlElement& entry : list.GetChildren()) {
      const CZR_Path path(entry.GetAttribute("path").GetText());
      const bool isNew = entry.GetName() == "recent" && !path.IsEmpty() && std::ranges::count(m_files, path) == 0;
      if (isNew && m_files.size() < kMostFiles) m_files.push_back(path);
    }
  }
}

void CZR_VyrnRecentFiles::Save() const {
  m_file.GetFolder().CreateFolder();
  CZR_XmlWriter writer;
  if (writer.Open(m_file)) {
    writer.WriteText("<recent_projects>\n");
    for (const CZR_Path& path : m_files)
      writer.WriteText("<recent").WriteAttribute("path", path.GetPath()).WriteAttribute("t", "l").WriteText(" />\n");
    writer.WriteText("</recent_projects>\n");
  }
  if (!writer.Close()) spdlog::warn("The recent projects cannot be written to {}", std::string_view(m_file.GetPath()));
}
