// Tells whether somebody else has written a file.
#pragma once

#include <cstdint>

class CZR_Path;

struct FileStamp {
  std::int64_t size = -1;  // bytes; -1: there is no file
  std::int64_t time = 0;   // of the last change, as the system counts it: only good for comparing

  bool IsOfFile() const { return size >= 0; }
  friend bool operator==(const FileStamp&, const FileStamp&) = default;
};
FileStamp ZR_GetFileStamp(const CZR_Path& path);
