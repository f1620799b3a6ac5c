#include "document/undo/UndoFolder.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <sys/file.h>
#include <unistd.h>

#include <filesystem>

namespace fs = std::filesystem;

static constexpr std::string_view kLock = "running";

CZR_Path ZR_GetUndoRoot() { return CZR_Path().SetInTemporaryFolder("undo"); }

CZR_Path ZR_GetUndoFolder(long process, std::int64_t document) {
  return CZR_Path().SetInFolder(fmt::format("{}/{}", process, document), ZR_GetUndoRoot());
}

// A process holds a lock in its folder, which the system takes away when it ends, however it ends. Its number alone
// would not do: after a restart another program may have it.
static void HoldFolder(const fs::path& process) {
  static int held = -1;
  static fs::path heldPath;
  std::error_code error;
  const fs::path lock = process / kLock;
  if (heldPath == lock && fs::exists(lock, error)) return;
  if (held >= 0) close(held);
  held = open(lock.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
  if (held >= 0) flock(held, LOCK_EX | LOCK_NB);
  heldPath = lock;
}

bool ZR_IsUndoFolderInUse(const CZR_Path& process) {
  const int lock = open((fs::path(std::string_view(process.GetPath())) / kLock).c_str(), O_RDWR | O_CLOEXEC);
  if (lock < 0) return false;
  const bool isFree = flock(lock, LOCK_EX | LOCK_NB) == 0;
  close(lock);
  return !isFree;
}

bool ZR_MakeUndoFolder(const CZR_Path& folder) {
  const fs::path path(std::string_view(folder.GetPath()));
  std::error_code error;
  fs::create_directories(path.parent_path(), error);
  if (error) return false;
  HoldFolder(path.parent_path());
  if (fs::exists(path, error)) return true;
  fs::create_directory(path, error);
  for (const fs::path& each : {path, path.parent_path(), path.parent_path().parent_path()}) {
    if (!error) fs::permissions(each, fs::perms::owner_all, error);
  }
  return !error;
}

void ZR_DeleteUndoFolder(const CZR_Path& folder) {
  if (folder.FileExists()) folder.DeleteFolder(true);
  const CZR_Path process = folder.GetFolder();
  const CZR_PathList left = process.GetChildPaths();
  if (left.empty() || (left.size() == 1 && left[0].GetFilename() == kLock)) process.DeleteFile();
}
