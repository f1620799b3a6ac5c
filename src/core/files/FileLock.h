// Lets several programs read, change and write one file in turn. It waits for the others; the system ends the lock of a
// program that ends. If no lock can be made, the file cannot be written either.
#pragma once

#include "core/files/Path.h"

class FileLock {
 public:
  explicit FileLock(const CZR_Path& file);  // makes an empty file beside it, with ".lock" added to its name
  FileLock(const FileLock&) = delete;
  FileLock& operator=(const FileLock&) = delete;
  ~FileLock();

 private:
  int m_descriptor;
};
