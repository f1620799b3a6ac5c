// The table of the side bar's sections.
#pragma once

#include "panels/SideBarLayout.h"
#include "panels/VyrnPropertiesSectionUI4.h"

struct SectionInfo {
  TextId title;
  const char *icon, *layout;  // the layout is a plain QWidget, at most 280 wide; the side bar scrolls it
  long height;                // from which on the whole section is seen without scrolling
  Change follows;             // after these changes the section is refreshed
  std::unique_ptr<CZR_VyrnPropertiesSectionUI4> (*make)(CZR_VyrnWorkspaceUI& workspace);
};

const SectionInfo& ZR_GetSection(Panel panel);
