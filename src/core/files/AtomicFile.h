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

// In a job that can be cancelled, a disk that does not answer is left behind by WorkStopped.
class AtomicFile {
 public:
  // A link stays, what it points to is replaced. The new file has the old one's permissions; privateFile: a new
  // one is for this user only.
  explicit AtomicFile(const CZR_Path& target, bool privateFile = false);
  AtomicFile(const AtomicFile&) = delete;
  AtomicFile& operator=(const AtomicFile&) = delete;
  ~AtomicFile();

  bool IsOpen() const;           // false: there cannot be such a file; Commit says why
  std::FILE* GetStream() const;  // for writers that go back; null unless it is open
  void Write(std::string_view bytes);
  // Failed, or never called: the target is as it was. What need not outlast a power cut can go without the disk's time.
  WriteResult Commit(bool flush = true);

 private:
  struct Disk;
  void Flush();

  std::string m_text{};  // not yet with the disk
  std::shared_ptr<Disk> m_disk;
};

// All of it at once. CZR_Path::WriteWholeFile does the same where nobody is told why it has failed.
WriteResult ZR_WriteFile(const CZR_Path& target, std::string_view bytes);
