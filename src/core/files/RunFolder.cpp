#include "core/files/RunFolder.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>
#include <mutex>
#include <random>

#include "core/crypto/Digest.h"
#include "core/platform/Process.h"
#include "core/text/Numbers.h"

namespace fs = std::filesystem;

namespace {

constexpr std::string_view kLock = "running";

enum class Lock { Held, Free, Missing, Unsupported };

// The id and the name together: copies of one installation have the same id, and machines without a name have the same
// name.
const std::string& GetMachine() {
  static const std::string machine = [] {
    std::string id;
    std::getline(std::ifstream("/etc/machine-id"), id);
    char name[256] = "";
    gethostname(name, sizeof name - 1);
    return ZR_Sha256Hex(id + " " + name).substr(0, 8);
  }();
  return machine;
}

fs::path LockOf(const CZR_Path& folder) { return fs::path(std::string_view(folder.GetPath())) / kLock; }

// The system releases the lock when the process ends, however it ends. The process id would not do: after a restart, or
// in another sandbox, another program may have it.
Lock TryLock(const CZR_Path& folder) {
  const int lock = open(LockOf(folder).c_str(), O_RDWR | O_CLOEXEC);
  if (lock < 0) return Lock::Missing;
  const int problem = flock(lock, LOCK_EX | LOCK_NB) == 0 ? 0 : errno;
  close(lock);
  return problem == 0 ? Lock::Free : problem == EWOULDBLOCK ? Lock::Held : Lock::Unsupported;
}

bool IsUntouchedForLong(const CZR_Path& folder) {
  const auto longAgo = fs::file_time_type::clock::now() - std::chrono::days(30);
  std::error_code error;
  const auto isOld = [&](const fs::path& path) { return fs::last_write_time(path, error) < longAgo; };
  const CZR_PathList children = folder.GetChildPaths();
  return isOld(folder.GetPath().c_str()) &&
         std::ranges::all_of(children, [&](const CZR_Path& child) { return isOld(child.GetPath().c_str()); });
}

}  // namespace

CZR_String ZR_GetRunName() {
  static std::mutex mutex;
  static long process = 0;
  static CZR_String name;
  const std::lock_guard guard(mutex);
  if (const long now = ZR_GetProcessId(); now != process) {  // a fork is another process, too
    name = ZR_FormatText("%s_%d_%08x", GetMachine(), now, std::random_device()());
    process = now;
  }
  return name;
}

// The lock file is locked before it gets its name, so that another copy of the program never finds it free.
bool ZR_HoldRunFolder(const CZR_Path& folder) {
  static std::mutex mutex;
  static std::map<fs::path, int> held;  // lock files that stay open, and so locked, until the program ends
  const std::lock_guard guard(mutex);
  const fs::path lock = LockOf(folder), coming = lock.native() + ".new";
  std::error_code error;
  if (held.contains(lock) && fs::exists(lock, error)) return true;
  fs::create_directories(lock.parent_path().parent_path(), error);
  if (mkdir(lock.parent_path().c_str(), 0700) != 0 && errno != EEXIST) return false;
  const int descriptor = open(coming.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
  if (descriptor < 0) return false;
  flock(descriptor, LOCK_EX | LOCK_NB);
  fs::rename(coming, lock, error);
  const auto [place, isNew] = held.try_emplace(lock, descriptor);
  if (!isNew) close(std::exchange(place->second, descriptor));
  return !error;
}

bool ZR_HasRunEnded(const CZR_Path& folder) {
  const std::string name = folder.GetFilename(), machine = GetMachine() + "_";
  // Names are "machine_process_random", see ZR_GetRunName. Older versions named the folders after the process, or
  // "process_number". A machine may have digits only, too.
  const bool isOfThisMachine = name.starts_with(machine), hasMachine = std::ranges::count(name, '_') == 2;
  const bool isOldName = !hasMachine && ZR_IsDigits(name.substr(0, name.find('_')));
  if (!hasMachine && !isOldName) return false;  // it is no run's folder
  switch (TryLock(folder)) {
    case Lock::Held:
      return false;
    case Lock::Free:
      if (isOfThisMachine || isOldName) return true;
      break;
    case Lock::Unsupported:  // some servers' disks know no locks
      if (isOfThisMachine) return !ZR_IsEditionProcess(std::atol(name.c_str() + machine.size()));
      break;
    case Lock::Missing:
      break;
  }
  return IsUntouchedForLong(folder);
}

bool ZR_IsRunFolderEmpty(const CZR_Path& folder) {
  return std::ranges::all_of(folder.GetChildPaths(),
                             [](const CZR_Path& child) { return child.GetFilename() == kLock; });
}
