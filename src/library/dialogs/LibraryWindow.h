// The window with the designs, fonts and projects. There is one, made when it is first shown.
#pragma once

#include "core/files/Path.h"
#include "core/settings/VyrnWorkspaceLayout.h"
#include "document/Change.h"
#include "workspace/Command.h"

Commands ZR_LibraryCommands();

inline constexpr Code kChooseCanvas = "bCvs"_code;

bool ZR_IsLibraryWindowShown();
void ZR_ShowLibraryWindow(CZR_VyrnWorkspaceUI& workspace, bool show);
// Kept in the settings while there is no window.
WindowFrame ZR_GetLibraryFrame();
void ZR_SetLibraryFrame(const WindowFrame& frame);
long ZR_GetUsualLibraryWidth();  // more for large letters

void ZR_RefreshLibraryWindow(Change what);
void ZR_ShowSavedProject(const CZR_Path& file);  // if its folder is the one that is shown
void ZR_CloseLibraryWindow();                    // before the main window goes
