/*
 * Tells copies of the program from other processes by name: the comm file of a process in /proc is
 * compared with our own, and a process counts only if its folder belongs to our real user id. An
 * empty name stands for failure and matches nothing.
 */
#include "core/platform/Process.h"

#include <fmt/printf.h>
#include <sys/stat.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "core/text/Numbers.h"
#include "core/text/String.h"

namespace {
// The name is empty when there is no such process, or it is another user's.
std::string GetProcessName(long pid) {
  const std::string folder = fmt::sprintf("/proc/%d", pid);
  struct stat info {};
  if (stat(folder.c_str(), &info) != 0 || info.st_uid != getuid()) return {};
  std::ifstream file(folder + "/comm");
  std::string name;
  // The kernel cuts comm to 15 characters, on both sides of the comparison alike.
  std::getline(file, name);
  return name;
}
}  // namespace

long ZR_GetProcessId() { return getpid(); }

bool ZR_IsEditionProcess(long pid) {
  const std::string name = GetProcessName(pid);
  return !name.empty() && name == GetProcessName(ZR_GetProcessId());
}

std::vector<long> ZR_FindEditionProcesses() {
  const std::string name = GetProcessName(ZR_GetProcessId());
  std::vector<long> found;
  std::error_code error;
  for (std::filesystem::directory_iterator entry("/proc", error), end; !error && entry != end; entry.increment(error)) {
    const long pid = ZR_StringToLong(entry->path().filename().native());
    if (pid > 0 && !name.empty() && GetProcessName(pid) == name) found.push_back(pid);
  }
  return found;
}
