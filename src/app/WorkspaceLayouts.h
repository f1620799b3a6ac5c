// Basic, advanced and saved arrangements of the windows.
#pragma once

#include "core/settings/VyrnWorkspaceLayout.h"
#include "geometry/Point.h"

class CZR_VyrnWorkspaceDialog;

// Numbers of arrangements, as the setting current_workspace stores them.
inline constexpr long kBasicLayout = 0, kAdvancedLayout = 1, kFirstSavedLayout = 100;

WindowFrame ZR_InitialMainFrame(const CZR_Rect& screen);  // `screen`: what the desktop leaves free of it

void ZR_ArrangeWindows(CZR_VyrnWorkspaceDialog& window, long layout);  // arranges them as the user has just chosen
CZR_VyrnWorkspaceLayout ZR_CaptureWindows(CZR_VyrnWorkspaceDialog& window);
void ZR_RestoreWindows(CZR_VyrnWorkspaceDialog& window);   // at start: as they were left at the end
void ZR_RememberWindows(CZR_VyrnWorkspaceDialog& window);  // at the end
