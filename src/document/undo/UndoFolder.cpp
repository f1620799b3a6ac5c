#include "document/undo/UndoFolder.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <sys/file.h>
#include <unistd.h>

#include <filesystem>
#include <mutex>

#include "core/platform/Process.h"

namespace fs = std::filesystem;

static constexpr std::string_view kLock = "running";

CZR_Path ZR_GetUndoRoot() { return CZR_Path().SetInStateFolder("undo"); }

// An older process may have had the same number, and left documents that can still be recovered.
static CZR_Path NameProcessFolder(long process) {
  CZR_Path folder = CZR_Path().SetInFolder(std::to_string(process), ZR_GetUndoRoot());
  for (int n = 2; folder.FileExists(); ++n) folder.ReplaceFilename(fmt::format("{}_{}", process, n));
  return folder;
}

CZR_Path ZR_GetUndoFolder(std::int64_t document) {
  static std::mutex mutex;  // documents are also read on other threads
  static long process = 0;
  static CZR_Path folder;
  const std::lock_guard lock(mutex);
  if (const long now = ZR_GetProcessId(); now != process) {  // also in a fork
    folder = NameProcessFolder(now);
    process = now;
  }
  return CZR_Path().SetInFolder(std::to_string(document), folder);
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
  if (held >= 0) flock(held, LOCK_EX);  // others only try it for a moment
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

bool ZR_HasLeftDocuments(long process) {
  return std::ranges::any_of(
      ZR_GetUndoRoot().GetChildPaths(), [number = std::to_string(process)](const CZR_Path& folder) {
        const CZR_String name = folder.GetFilename();
        return (name == number || name.starts_with(number + "_")) && !ZR_IsUndoFolderInUse(folder);
      });
}
