// A page of a project of Make The Cut, as a group named after the file.
#pragma once

#include "formats/base/VyrnObjectImporter.h"

class CZR_VyrnObjectImporterMtc : public CZR_VyrnObjectImporter {
 public:
  long GetPageCount(const CZR_Path& path) override;  // 0: it is none
  ObjectPtr Import(const CZR_Path& path, ImportFlags flags) override { return ImportPage(path, 0, flags); }
  ObjectPtr ImportPage(const CZR_Path& path, long page, ImportFlags flags) override;
};
