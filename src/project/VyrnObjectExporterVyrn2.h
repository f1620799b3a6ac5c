// Hands a page to the program of version 2: its outlines as they are seen, enciphered. No reader here opens that form.
#pragma once

#include "core/files/Path.h"
#include "core/files/WriteResult.h"

class CZR_VyrnPage;

class CZR_VyrnObjectExporterVyrn2 {
 public:
  // The file is enciphered by a key that is derived from a first one. How often each derivation is repeated; for tests,
  // which read the file.
  static constexpr unsigned kFirstIterations = 1200, kSecondIterations = 1700;

  // False: it could not be written, and a file of that name is as it was.
  WriteResult Export(const CZR_VyrnPage& page, const CZR_Path& path);
};
