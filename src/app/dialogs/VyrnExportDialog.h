// The file panel of the export command, with those of its formats that can be written.
#pragma once

#include "ui/windows/FileDialog.h"

class CZR_VyrnExportDialog {
 public:
  CZR_PathList Show(bool byTiles = false) const;  // with the ending of the chosen format
};
