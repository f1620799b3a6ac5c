// Brings designs from the library onto the mat. False: nothing was opened or placed. The user was told why, unless he
// has cancelled.
#pragma once

#include "library/VyrnMyLibraryManager.h"
#include "ui/View.h"

class CZR_VyrnWorkspaceUI;

bool ZR_NeedPage(CZR_VyrnWorkspaceUI& workspace);  // makes a new document if none is open; false: the user wants none
bool ZR_OpenEntry(CZR_VyrnWorkspaceUI& workspace, const CZR_VyrnFileEntry& entry);  // if it is a project, it is opened
bool ZR_OpenDesignFile(CZR_VyrnWorkspaceUI& workspace, const CZR_Path& file);       // of a bundle, all designs

// What is dragged are paths and titles. The dropped designs lie in a row, from that point on (inches).
DragContent ZR_MakeDragContent(const Entries& entries);
Entries ZR_FindDraggedEntries(std::string_view dragged, std::optional<Library> only = {});
bool ZR_PlaceLibraryEntries(CZR_VyrnWorkspaceUI& workspace, std::string_view dragged, Point at);
