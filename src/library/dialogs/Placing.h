// From the library onto the mat. Where a design cannot be read, the user is told.
#pragma once

#include "library/VyrnMyLibraryManager.h"
#include "ui/View.h"

class CZR_VyrnWorkspaceUI;

bool ZR_NeedPage(CZR_VyrnWorkspaceUI& workspace);  // ends what the tool has begun; false: the user wants no new one
bool ZR_OpenEntry(CZR_VyrnWorkspaceUI& workspace, const CZR_VyrnFileEntry& entry);  // a project is opened
bool ZR_OpenDesignFile(CZR_VyrnWorkspaceUI& workspace, const CZR_Path& file);       // all of a bundle

// A drag carries paths and titles. Its designs fall in a row from that point, inches.
DragContent ZR_MakeDragContent(const Entries& entries);
Entries ZR_FindDraggedEntries(std::string_view dragged, std::optional<Library> only = {});
bool ZR_PlaceLibraryEntries(CZR_VyrnWorkspaceUI& workspace, std::string_view dragged, Point at);
