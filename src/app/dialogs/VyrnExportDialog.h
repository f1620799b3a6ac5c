// The file panel of the export command, with those of its formats that can be written.
#pragma once

#include "ui/windows/FileDialog.h"

class CZR_VyrnExportDialog {
 public:
  // Gives one path, with an ending of the chosen format, or none when the user cancels. The format that was chosen last
  // is proposed.
  CZR_PathList Show(std::string_view name, bool byTiles = false) const;
};
