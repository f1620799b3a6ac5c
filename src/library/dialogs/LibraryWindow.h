// The window with the designs, fonts and projects. There is only one, and it is made when it is first shown.
#pragma once

#include "core/files/Path.h"
#include "core/settings/VyrnWorkspaceLayout.h"
#include "document/Change.h"
#include "workspace/Command.h"

Commands ZR_LibraryCommands();

inline constexpr Code kChooseCanvas = "bCvs"_code;  // the side bar's button for a mat template

bool ZR_IsLibraryWindowShown();
void ZR_ShowLibraryWindow(CZR_VyrnWorkspaceUI& workspace, bool show);
// The window's place. While there is no window, the settings keep it.
WindowFrame ZR_GetLibraryFrame();
void ZR_SetLibraryFrame(const WindowFrame& frame);
long ZR_GetUsualLibraryWidth();  // wider if the desktop's letters are large

void ZR_RefreshLibraryWindow(Change what);
void ZR_ShowSavedProject(const CZR_Path& file);  // shows the new file, if its folder is open in the window
void ZR_CloseLibraryWindow();                    // call it before the main window is destroyed
