#include "tests/driver/Disk.h"

#include <dirent.h>
#include <dlfcn.h>
#include <sys/types.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <chrono>
#include <cstdio>
#include <mutex>
#include <thread>
#include <utility>

namespace {

// The program's calls come here before any object of this file is made.
std::atomic<DiskTrouble> g_trouble;
std::atomic<std::chrono::steady_clock::time_point>
    g_awake;  // when one that is asleep answers; 0: nobody has touched it
std::mutex g_lock;
std::string* g_folder;
std::vector<std::string>* g_frozen;

bool IsThere(const char* path) {
  const std::lock_guard guard(g_lock);
  const std::string text(path ? path : "");
  return text.starts_with(*g_folder) && (text.size() == g_folder->size() || text[g_folder->size()] == '/');
}

bool IsHolding(DiskTrouble trouble, bool opens) {
  using Clock = std::chrono::steady_clock;
  if (trouble != DiskTrouble::Asleep)
    return trouble == DiskTrouble::Silent || (trouble == DiskTrouble::Unread && opens);
  Clock::time_point awake{};
  const Clock::time_point now = Clock::now();
  return g_awake.compare_exchange_strong(awake, now + std::chrono::seconds(1)) || now < awake;
}

// False: the call fails.
bool MayTouch(const char* path, bool opens) {
  const DiskTrouble trouble = g_trouble;
  if (trouble == DiskTrouble::None || !IsThere(path) || !IsHolding(trouble, opens)) return true;
  if (gettid() == getpid()) {
    const std::lock_guard guard(g_lock);
    if (std::ranges::count(*g_frozen, path) == 0) g_frozen->emplace_back(path);
    errno = ETIMEDOUT;
    return false;
  }
  while (g_trouble == trouble && IsHolding(trouble, opens)) std::this_thread::sleep_for(std::chrono::milliseconds(5));
  return true;
}

template <class Function>
Function* FindNext(const char* name) {
  return reinterpret_cast<Function*>(dlsym(RTLD_NEXT, name));
}

}  // namespace

// Defined in the program, they are called by all its libraries in place of the system's.
#define WATCHED(Result, failed, name, parameters, path, opens, ...) \
  extern "C" Result Watched_##name parameters __asm__(#name);       \
  Result Watched_##name parameters {                                \
    static const auto next = FindNext<Result parameters>(#name);    \
    if (!MayTouch(path, opens)) return failed;                      \
    return next(__VA_ARGS__);                                       \
  }

WATCHED(int, -1, open, (const char* path, int flags, mode_t mode), path, true, path, flags, mode)
WATCHED(int, -1, open64, (const char* path, int flags, mode_t mode), path, true, path, flags, mode)
WATCHED(int, -1, __open64_2, (const char* path, int flags), path, true, path, flags)
WATCHED(int, -1, openat, (int at, const char* path, int flags, mode_t mode), path, true, at, path, flags, mode)
WATCHED(int, -1, openat64, (int at, const char* path, int flags, mode_t mode), path, true, at, path, flags, mode)
WATCHED(std::FILE*, nullptr, fopen, (const char* path, const char* mode), path, true, path, mode)
WATCHED(std::FILE*, nullptr, fopen64, (const char* path, const char* mode), path, true, path, mode)
WATCHED(DIR*, nullptr, opendir, (const char* path), path, false, path)
WATCHED(int, -1, stat, (const char* path, void* status), path, false, path, status)
WATCHED(int, -1, stat64, (const char* path, void* status), path, false, path, status)
WATCHED(int, -1, lstat, (const char* path, void* status), path, false, path, status)
WATCHED(int, -1, lstat64, (const char* path, void* status), path, false, path, status)
WATCHED(int, -1, fstatat, (int at, const char* path, void* status, int flags), path, false, at, path, status, flags)
WATCHED(int, -1, fstatat64, (int at, const char* path, void* status, int flags), path, false, at, path, status, flags)
WATCHED(int, -1, statx, (int at, const char* path, int flags, unsigned mask, void* status), path, false, at, path,
        flags, mask, status)
WATCHED(int, -1, statvfs, (const char* path, void* status), path, false, path, status)
WATCHED(int, -1, statvfs64, (const char* path, void* status), path, false, path, status)
WATCHED(int, -1, access, (const char* path, int mode), path, false, path, mode)
WATCHED(ssize_t, -1, readlink, (const char* path, char* target, std::size_t size), path, false, path, target, size)
WATCHED(char*, nullptr, realpath, (const char* path, char* target), path, false, path, target)
WATCHED(int, -1, mkdir, (const char* path, mode_t mode), path, false, path, mode)
WATCHED(int, -1, rename, (const char* from, const char* to), to, false, from, to)
WATCHED(int, -1, unlink, (const char* path), path, false, path)

// Servers tell only here that there was no room.
extern "C" int Watched_fsync(int file) __asm__("fsync");
int Watched_fsync(int file) {
  static const auto next = FindNext<int(int)>("fsync");
  if (g_trouble != DiskTrouble::Full) return next(file);
  char path[4096] = {};
  if (readlink(("/proc/self/fd/" + std::to_string(file)).c_str(), path, sizeof path - 1) < 0 || !IsThere(path))
    return next(file);
  errno = ENOSPC;
  return -1;
}

void ZR_SetDiskTrouble(DiskTrouble trouble, const std::string& folder) {
  const std::lock_guard guard(g_lock);
  if (!g_folder) g_folder = new std::string;
  if (!g_frozen) g_frozen = new std::vector<std::string>;
  *g_folder = folder;
  g_awake = std::chrono::steady_clock::time_point();
  g_trouble = trouble;
}

bool ZR_IsDiskHanging() { return g_trouble == DiskTrouble::Silent || g_trouble == DiskTrouble::Unread; }

std::vector<std::string> ZR_TakeFrozen() {
  const std::lock_guard guard(g_lock);
  return g_frozen ? std::exchange(*g_frozen, {}) : std::vector<std::string>();
}
