// A file that appears whole or not at all: written beside the old one, flushed, and renamed over it.
#pragma once

#include <cstdio>
#include <string>
#include <string_view>

#include "core/files/Path.h"

// A free name in the same folder, for what is still being made; short, since names may be as long as they can be.
std::string ZR_MakeNameBeside(std::string_view path);

class AtomicFile {
 public:
  // A link stays, what it points to is replaced. The new file has the old one's permissions; privateFile: a new
  // one is for this user only.
  explicit AtomicFile(const CZR_Path& target, bool privateFile = false);
  AtomicFile(const AtomicFile&) = delete;
  AtomicFile& operator=(const AtomicFile&) = delete;
  ~AtomicFile();

  bool IsOpen() const { return m_file; }           // false: there cannot be such a file
  std::FILE* GetStream() const { return m_file; }  // for writers that go back; null unless it is open
  void Write(std::string_view bytes);
  // False, or never called: the target is as it was. What need not outlast a power cut can go without the disk's time.
  bool Commit(bool flush = true);

 private:
  std::string m_target;
  std::string m_written;        // empty: it has no name yet, and goes with the program, however that ends
  std::FILE* m_file = nullptr;  // null: it could not be made, or all is over
};
