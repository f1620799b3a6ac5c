#include "document/undo/UndoFolder.h"

#include <algorithm>
#include <filesystem>

#include "core/files/RunFolder.h"

namespace fs = std::filesystem;

CZR_Path ZR_GetUndoRoot() { return CZR_Path().SetInStateFolder("undo"); }

CZR_Path ZR_GetUndoFolder(std::int64_t document) {
  return CZR_Path().SetInFolder(std::to_string(document), CZR_Path().SetInFolder(ZR_GetRunName(), ZR_GetUndoRoot()));
}

bool ZR_MakeUndoFolder(const CZR_Path& folder) {
  const fs::path path(std::string_view(folder.GetPath()));
  std::error_code error;
  if (!ZR_HoldRunFolder(folder.GetFolder())) return false;
  if (fs::exists(path, error)) return true;
  fs::create_directory(path, error);
  for (const fs::path& each : {path, path.parent_path(), path.parent_path().parent_path()}) {
    if (!error) fs::permissions(each, fs::perms::owner_all, error);
  }
  return !error;
}

void ZR_DeleteUndoFolder(const CZR_Path& folder) {
  if (folder.FileExists()) {
    CZR_Path().SetInFolder(kRecoveryIndex, folder).DeleteFile();  // first: who is killed meanwhile leaves no half of it
    folder.DeleteFolder(true);
  }
  if (ZR_IsRunFolderEmpty(folder.GetFolder())) folder.GetFolder().DeleteFile();
}

bool ZR_HasLeftDocuments(const CZR_String& run) {
  const CZR_Path folder = CZR_Path().SetInFolder(run, ZR_GetUndoRoot());
  return folder.FileExists() && !ZR_IsRunFolderEmpty(folder);
}
