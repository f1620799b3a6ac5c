// The window in which a pen is picked, and the user's sets of pens are kept.
#pragma once

class CZR_VyrnWorkspaceUI;

// For the selection, as one undo step, and for what is drawn next.
void ZR_ChooseStrokePen(CZR_VyrnWorkspaceUI& workspace);
