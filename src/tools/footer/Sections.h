// The table of the footer's panes.
#pragma once

#include <memory>

#include "tools/footer/VyrnFooterSectionUI.h"

struct SectionInfo {
  int number;  // in the table of tools
  const char* layout;
  std::unique_ptr<CZR_VyrnFooterSectionUI> (*make)(CZR_VyrnWorkspaceUI& workspace);
};
const SectionInfo* ZR_FindFooterSection(int number);  // null: that tool has no options
