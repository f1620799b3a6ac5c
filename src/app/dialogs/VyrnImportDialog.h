// The file panel of the import command: whatever filters it is given, it also offers all formats that can be imported.
#pragma once

#include "ui/windows/FileDialog.h"

class CZR_VyrnImportDialog {
 public:
  CZR_PathList Show(CZR_FileDialogParams params = {}) const;
  static void AddFilters(CZR_FileFilterList& filters);  // "All Readable Files" first
};
