// The file panel of the export command, with those of its formats that can be written.
#pragma once

#include "ui/windows/FileDialog.h"

class CZR_VyrnExportDialog {
 public:
  // With the ending of the chosen format; the one that was chosen last comes first.
  CZR_PathList Show(std::string_view name, bool byTiles = false) const;
};
