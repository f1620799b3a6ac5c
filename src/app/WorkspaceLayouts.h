// Basic, advanced and saved arrangements of the windows.
#pragma once

#include "core/settings/VyrnWorkspaceLayout.h"
#include "geometry/Point.h"

class CZR_VyrnWorkspaceDialog;

// The numbers that the setting current_workspace has.
inline constexpr long kBasicLayout = 0, kAdvancedLayout = 1, kFirstSavedLayout = 100;

WindowFrame ZR_InitialMainFrame(const CZR_Rect& screen);  // of which nothing else takes a part

void ZR_ArrangeWindows(CZR_VyrnWorkspaceDialog& window, long layout);  // the user has chosen it
CZR_VyrnWorkspaceLayout ZR_CaptureWindows(CZR_VyrnWorkspaceDialog& window);
void ZR_RestoreWindows(CZR_VyrnWorkspaceDialog& window);               // at start: as they were left
void ZR_RememberWindows(CZR_VyrnWorkspaceDialog& window);              // at the end
