// What became of a file that was to be written. Callers pass it on to the one who tells the user,
// with the system's reason.
#pragma once

#include <cstdint>

class CZR_Path;
class CZR_String;

struct WriteResult {
  int error = 0;            // the system's own code; 0: the file is there, whole
  std::uintmax_t size = 0;  // on a full disk: what the file takes, in bytes,
  std::uintmax_t free = 0;  // and what the disk has left

  static const WriteResult kNotMade;    // there was no memory for what it should hold
  static const WriteResult kCancelled;  // by the user
  explicit operator bool() const { return error == 0; }
};

CZR_String ZR_SayWhyNot(const WriteResult& result);                       // one sentence
void ZR_TellNotWritten(const CZR_Path& file, const WriteResult& result);  // shows it, with the file's name
