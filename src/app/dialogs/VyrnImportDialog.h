// The file panel of Open and Import: whatever filters it is given, it also offers projects and all that can be
// imported.
#pragma once

#include "ui/windows/FileDialog.h"

class CZR_VyrnImportDialog {
 public:
  CZR_PathList Show(CZR_FileDialogParams params = {}) const;
  static void AddFilters(CZR_FileFilterList& filters);  // "All Readable Files" first
};
