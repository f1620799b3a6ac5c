// Prints the current page. If something goes wrong, the user is told.
#pragma once

class CZR_VyrnWorkspaceUI;

void ZR_PageSetup(CZR_VyrnWorkspaceUI& workspace);
void ZR_PrintDocument(CZR_VyrnWorkspaceUI& workspace);
