// The window in which the current page's tiles are laid out.
#pragma once

class CZR_VyrnWorkspaceUI;

// During a cut the current page must stay the same: no pages can be made then. False: cancelled.
bool ZR_LayOutTiles(CZR_VyrnWorkspaceUI& workspace, bool isDuringCut = false);
