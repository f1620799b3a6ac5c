#include "document/undo/UndoFolder.h"

#include <fmt/format.h>

#include <filesystem>

CZR_Path ZR_GetUndoRoot() { return CZR_Path().SetInTemporaryFolder("undo"); }

CZR_Path ZR_GetUndoFolder(long process, std::int64_t document) {
  return CZR_Path().SetInFolder(fmt::format("{}/{}", process, document), ZR_GetUndoRoot());
}

bool ZR_MakeUndoFolder(const CZR_Path& folder) {
  namespace fs = std::filesystem;
  const fs::path path(std::string_view(folder.GetPath()));
  std::error_code error;
  if (fs::exists(path, error)) return true;
  fs::create_directories(path, error);
  if (error) return false;
  for (const fs::path& each : {path, path.parent_path(), path.parent_path().parent_path()}) {
    fs::permissions(each, fs::perms::owner_all, error);
  }
  return !error;
}

void ZR_DeleteUndoFolder(const CZR_Path& folder) {
  if (!folder.FileExists()) return;
  folder.DeleteFolder(true);
  folder.GetFolder().DeleteFolder(false);
}
