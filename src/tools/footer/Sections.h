// The table of the footer's panes.
#pragma once

#include <memory>

#include "tools/footer/VyrnFooterSectionUI.h"

struct FooterSectionInfo {
  int number;  // as in the table of tools
  const char* layout;
  std::unique_ptr<CZR_VyrnFooterSectionUI> (*make)(CZR_VyrnWorkspaceUI& workspace);
};
const FooterSectionInfo* ZR_FindFooterSection(int number);  // null: that tool has no options
