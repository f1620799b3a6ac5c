// Several programs read, change and write one file, each when no other does. It waits; the system ends the lock of a
// program that ends. Where no lock can be made, nothing can be written either.
#pragma once

#include "core/files/Path.h"

class FileLock {
 public:
  explicit FileLock(const CZR_Path& file);  // beside it lies an empty one with ".lock" behind its name
  FileLock(const FileLock&) = delete;
  FileLock& operator=(const FileLock&) = delete;
  ~FileLock();

 private:
  int m_descriptor;
};
