/*
 * Answers questions about the machine from libc calls and the text files of /proc and /sys, and
 * opens files through a file address. The functions keep no state: each call asks the system
 * again.
 */
#include "core/platform/System.h"

#include <mntent.h>
#include <pwd.h>
#include <sys/statvfs.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <cstring>
#include <fstream>

#include "core/net/Url.h"
#include "core/text/Numbers.h"

namespace {
// Gives the text after the colon in the first line that starts with the key; without a key, the first line.
CZR_String ReadValue(const char* file, std::string_view key = {}) {
  std::ifstream lines(file);
  for (std::string line; std::getline(lines, line);) {
    // A line without a colon comes back whole, since npos + 1 is 0.
    if (line.starts_with(key)) return CZR_String(ZR_Trim(key.empty() ? line : line.substr(line.find(':') + 1)));
  }
  return {};
}
}  // namespace

CZR_String CZR_System::Describe() {
  utsname system{};
  uname(&system);
  std::vector<CZR_String> numbers = CZR_String(system.release).Split(".");
  // A release without a dot has only one field; the missing one becomes empty, so both can be read
  // below.
  numbers.resize(2);
  return ZR_FormatText("%s %s %s; %d;%d", system.sysname, system.release, system.machine, ZR_StringToLong(numbers[0]),
                       ZR_StringToLong(numbers[1]));
}

CZR_String CZR_System::GetUserName() {
  const passwd* const user = getpwuid(getuid());
  return user ? user->pw_name : "";
}

long CZR_System::GetProcessorCount() { return sysconf(_SC_NPROCESSORS_ONLN); }
// Multiplies before shifting: 2097152 pages of 4096 bytes are 8192 MB.
long CZR_System::GetPhysicalMemoryMB() { return sysconf(_SC_PHYS_PAGES) * sysconf(_SC_PAGESIZE) >> 20; }
double CZR_System::GetCpuFrequencyGHz() {
  return double(ZR_StringToLong(ReadValue("/proc/cpuinfo", "cpu MHz"))) / 1000;
}

std::int32_t CZR_System::GetHardwareModelCode() {
  // The prefix makes sure of four bytes to copy: "AB" gives "xiAB", and without a name the code is
  // made of "xxxi".
  const std::string model = "xxxi" + ReadValue("/sys/class/dmi/id/product_name");
  std::int32_t code = 0;
  std::memcpy(&code, model.data() + model.size() - sizeof code, sizeof code);
  return code;
}

// Drives on the network are left out: one that has gone would never answer.
std::vector<CZR_VolumeInfo> CZR_System::ListVolumes() {
  constexpr double kGiB = 1 << 30;
  std::vector<CZR_VolumeInfo> volumes;
  const std::unique_ptr<std::FILE, int (*)(std::FILE*)> mounts(setmntent("/proc/mounts", "re"), endmntent);
  while (const mntent* const mount = mounts ? getmntent(mounts.get()) : nullptr) {
    const bool isDisk = std::string_view(mount->mnt_fsname).starts_with("/dev/") || CZR_String(mount->mnt_dir) == "/";
    struct statvfs sizes {};
    // statvfs must come second: on a drive left out it could wait for ever.
    if (!isDisk || statvfs(mount->mnt_dir, &sizes) != 0) continue;
    // f_bavail is what ordinary users can still fill, without the blocks reserved for root.
    volumes.push_back({mount->mnt_dir, double(sizes.f_blocks * sizes.f_frsize) / kGiB,
                       double(sizes.f_bavail * sizes.f_frsize) / kGiB});
  }
  return volumes;
}

bool CZR_System::OpenFile(const CZR_Path& path) {
  CZR_String address = "file://";
  for (const CZR_String& name : path.GetPath().Split("/")) address += "/" + CZR_Url::Encode(name);
  return CZR_Url(address).Launch();
}
