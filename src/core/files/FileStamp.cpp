/*
 * Takes size and time of change from one stat call; 2 s and 5 ns become 2000000005.
 */
#include "core/files/FileStamp.h"

#include <sys/stat.h>

#include "core/files/Path.h"

FileStamp ZR_GetFileStamp(const CZR_Path& path) {
  struct stat file {};
  if (stat(path.GetPath().c_str(), &file) != 0) return {};
  return {file.st_size, std::int64_t(file.st_mtim.tv_sec) * 1'000'000'000 + file.st_mtim.tv_nsec};
}
