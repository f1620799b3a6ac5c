// What the machine says of itself. What it does not tell is 0, or empty.
#pragma once

#include <cstdint>
#include <vector>

#include "core/files/Path.h"

struct CZR_VolumeInfo {
  CZR_String name{};           // where it is mounted
  double total = 0, free = 0;  // GiB
};

struct CZR_System {
  static CZR_String Describe();  // "Linux 6.1.0 x86_64; 6;1": with the first two numbers of its version
  static CZR_String GetUserName();
  static long GetProcessorCount();
  static long GetPhysicalMemoryMB();
  static double GetCpuFrequencyGHz();
  static std::int32_t GetHardwareModelCode();        // for reports: the last four bytes of the model's name
  static std::vector<CZR_VolumeInfo> ListVolumes();  // on the machine's own disks

  static CZR_Path FindDesktop();               // unlike CZR_Path::SetOnDesktop it does not make the folder
  static bool OpenFile(const CZR_Path& path);  // or a folder, in the program for it; false: nothing opens it
};
