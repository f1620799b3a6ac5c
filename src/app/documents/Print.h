// Prints the current page. If something goes wrong, the user is told.
#pragma once

class CZR_VyrnPage;
class CZR_VyrnWorkspaceUI;

void ZR_PageSetup(CZR_VyrnWorkspaceUI& workspace);
void ZR_PrintDocument(CZR_VyrnWorkspaceUI& workspace);
bool ZR_LiesOnPaper(CZR_VyrnPage& page, bool onlySelected);  // but for a bleed
