// A file that appears whole or not at all: written beside the old one, flushed, and renamed over it.
#pragma once

#include <cstdio>
#include <memory>
#include <string>
#include <string_view>

#include "core/files/Path.h"
#include "core/files/WriteResult.h"

// A free name in the same folder, for what is still being made; short, since names may be as long as they can be.
std::string ZR_MakeNameBeside(std::string_view path);

// In a job that can be cancelled, Cancel throws WorkStopped, even while the disk does not answer.
class AtomicFile {
 public:
  // A link stays, and the file to which it points is replaced. The new file gets the old one's permissions.
  // privateFile: if there is no old one, only this user may read it.
  explicit AtomicFile(const CZR_Path& target, bool privateFile = false);
  AtomicFile(const AtomicFile&) = delete;
  AtomicFile& operator=(const AtomicFile&) = delete;
  ~AtomicFile();

  bool IsOpen() const;           // false: there cannot be such a file; Commit says why
  std::FILE* GetStream() const;  // for writers that go back; null unless it is open
  void Write(std::string_view bytes);
  // If it fails or is never called, the target is as it was. flush: false saves the disk's time, for files that need
  // not outlast a power cut.
  WriteResult Commit(bool flush = true);

 private:
  struct Disk;  // what the calls to the disk use: a call that does not return keeps it alive
  void Flush();

  std::string m_text{};  // not yet with the disk
  std::shared_ptr<Disk> m_disk;
};

// Writes a whole file. Where nobody is told why it failed, CZR_Path::WriteWholeFile does the same.
WriteResult ZR_WriteFile(const CZR_Path& target, std::string_view bytes);
