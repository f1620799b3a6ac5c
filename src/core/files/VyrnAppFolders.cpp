#include "core/files/VyrnAppFolders.h"

#include "core/files/RunFolder.h"

namespace {
struct Row {
  AppFolder folder, parent;
  const char* name;
};

// Parents come first. User and Shared lie in folders of the desktop.
constexpr Row kRows[] = {
    {AppFolder::Logs, AppFolder::User, "Logs"},
    {AppFolder::MyProjects, AppFolder::User, "My Projects"},
    {AppFolder::MyDesigns, AppFolder::User, "My Designs"},
    {AppFolder::MyFonts, AppFolder::User, "My Fonts"},
    {AppFolder::MyPatterns, AppFolder::User, "My Patterns"},
    {AppFolder::MyMats, AppFolder::User, "My Mats"},
    {AppFolder::DesignDownloads, AppFolder::User, "Design Downloads"},
    {AppFolder::PatternDownloads, AppFolder::User, "Pattern Downloads"},
    {AppFolder::FontDownloads, AppFolder::User, "Font Downloads"},
    {AppFolder::ProjectDownloads, AppFolder::User, "Project Downloads"},
    {AppFolder::Pens, AppFolder::User, "Pens"},
    {AppFolder::Palettes, AppFolder::User, "Palettes"},
    {AppFolder::Mats, AppFolder::User, "Mats"},
    {AppFolder::Gradients, AppFolder::User, "Gradients"},
    {AppFolder::LineStyles, AppFolder::User, "Line Styles"},
    {AppFolder::Presets, AppFolder::User, "Presets"},
    {AppFolder::EngravePresets, AppFolder::User, "Presets_KOV_Engrave"},
    {AppFolder::CutPlugins, AppFolder::User, "CutPlugins"},
    {AppFolder::Data, AppFolder::User, "Data"},
    {AppFolder::Favorites, AppFolder::Data, "Favorites"},
    {AppFolder::Edition, AppFolder::Data, "MORROWLINE"},
    {AppFolder::Prefs, AppFolder::Edition, "Prefs"},
    {AppFolder::Recovery, AppFolder::Edition, "Recovery"},
    {AppFolder::Recent, AppFolder::Edition, "Recent"},
    {AppFolder::Spool, AppFolder::Edition, "Spool"},
};

// The folder stays where it was the last time: the desktop's Documents is another folder once its language has changed.
CZR_Path FindUserFolder() {
  const CZR_Path folder = CZR_Path().SetInDocuments("Brenvik"), note = CZR_Path().SetInStateFolder("user-folder");
  const std::optional<Bytes> noted = note.ReadWholeFile();
  const CZR_Path last(noted ? ZR_AsText(*noted) : std::string_view());
  if (!last.IsEmpty() && last != folder && !folder.IsDirectory() && last.IsDirectory()) return last;
  if (last != folder) note.WriteWholeFile(folder.GetPath());
  return folder;
}
}  // namespace

CZR_VyrnAppFolders::CZR_VyrnAppFolders() {
  const auto at = [this](AppFolder folder) -> CZR_Path& { return m_paths[static_cast<std::size_t>(folder)]; };
  at(AppFolder::User) = FindUserFolder();
  at(AppFolder::Shared).SetInSharedFolder("Brenvik");
  for (const Row& row : kRows) at(row.folder).SetInFolder(row.name, at(row.parent));
  CZR_Path assets;
  assets.SetInFolder("Assets", at(AppFolder::User));
  at(AppFolder::Assets).SetInFolder(ZR_GetRunName(), assets);
}

bool CZR_VyrnAppFolders::CreateFolders() const {
  bool all = (*this)[AppFolder::User].CreateFolder() && (*this)[AppFolder::Shared].CreateFolder();
  for (const Row& row : kRows) all = (*this)[row.folder].CreateFolder() && all;
  return ZR_HoldRunFolder((*this)[AppFolder::Assets]) && all;
}

void CZR_VyrnAppFolders::DeleteStaleAssetFolders(bool (*isNeeded)(const CZR_String& run)) const {
  for (const CZR_Path& folder : (*this)[AppFolder::Assets].GetFolder().GetChildPaths()) {
    if (folder.IsDirectory() && ZR_HasRunEnded(folder) && !(isNeeded && isNeeded(folder.GetFilename())))
      folder.DeleteFolder(true);
  }
}

const CZR_VyrnAppFolders& GetAppFolders() {
  static const CZR_VyrnAppFolders folders;
  return folders;
}
