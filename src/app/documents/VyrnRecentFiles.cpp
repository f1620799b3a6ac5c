#include "app/documents/VyrnRecentFiles.h"

#include <spdlog/spdlog.h>

#include "core/files/FileLock.h"
#include "core/files/ShownName.h"
#include "core/files/VyrnAppFolders.h"
#include "core/files/WaitForFile.h"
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
  return ZR_AnswersAtOnce(folder) && folder.IsDirectory() ? folder : GetAppFolders()[AppFolder::MyProjects];
}

// Each change begins with the list as another running program may have left it.
void CZR_VyrnRecentFiles::Change(const std::function<void(CZR_PathList&)>& change) {
  m_file.GetFolder().CreateFolder();
  const FileLock lock(m_file);
  Load();
  const CZR_PathList before = m_files;
  change(m_files);
  if (m_files != before) Save();
}

void CZR_VyrnRecentFiles::Add(const CZR_Path& path) {
  Change([&](CZR_PathList& files) {
    std::erase(files, path);
    files.insert(files.begin(), path);
    if (files.size() > kMostFiles) files.resize(kMostFiles);
  });
}

void CZR_VyrnRecentFiles::Remove(const CZR_Path& path) {
  Change([&](CZR_PathList& files) { std::erase(files, path); });
}

void CZR_VyrnRecentFiles::Clear() {
  Change([](CZR_PathList& files) { files.clear(); });
}

void CZR_VyrnRecentFiles::Load() {
  m_isLoaded = true;
  CZR_XmlReader reader;
  if (!reader.ParseFile(m_file)) return;
  m_files.clear();
  for (const CZR_XmlElement& list : reader.GetRootElement().GetChildren()) {
    if (list.GetName() != "recent_projects") continue;
    for (const CZR_XmlElement& entry : list.GetChildren()) {
      const CZR_Path path = ZR_FindShownFile(entry.GetAttribute("path").GetText());  // the file's name may be no UTF-8
      const bool isNew = entry.GetName() == "recent" && !path.IsEmpty() && std::ranges::count(m_files, path) == 0;
      if (isNew && m_files.size() < kMostFiles) m_files.push_back(path);
    }
  }
}

void CZR_VyrnRecentFiles::Save() const {
  CZR_XmlWriter writer;
  if (writer.Open(m_file)) {
    writer.WriteText("<recent_projects>\n");
    for (const CZR_Path& path : m_files)
      writer.WriteText("<recent").WriteAttribute("path", path.GetPath()).WriteAttribute("t", "l").WriteText(" />\n");
    writer.WriteText("</recent_projects>\n");
  }
  if (!writer.Close()) spdlog::warn("The recent projects cannot be written to {}", std::string_view(m_file.GetPath()));
}
