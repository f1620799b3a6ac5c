// The file panel of Open and Import. It adds projects and all that can be imported to the filters that it is given.
#pragma once

#include "ui/windows/FileDialog.h"

class CZR_VyrnImportDialog {
 public:
  CZR_PathList Show(CZR_FileDialogParams params = {}) const;
  static void AddFilters(CZR_FileFilterList& filters);  // "All Readable Files" first
};
