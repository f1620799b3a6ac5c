// Saving the current document as a project.
#pragma once

#include "core/files/Path.h"

class CZR_VyrnWorkspaceDialog;
struct MovedFile;
struct TaggedProject;

// All are over when they return. False: the user has cancelled, or nothing could be written, which he was told.
bool ZR_Save(CZR_VyrnWorkspaceDialog& window);  // one that has no file of today's format yet is saved as
bool ZR_SaveAs(CZR_VyrnWorkspaceDialog& window);
// The library has written them into a file: the document that has it takes them, or the next save would put them back.
void ZR_TakeTags(CZR_VyrnWorkspaceDialog& window, const TaggedProject& tagged);
void ZR_FollowFile(CZR_VyrnWorkspaceDialog& window, const MovedFile& moved);  // or a folder with it
bool ZR_SaveTo(CZR_VyrnWorkspaceDialog& window,
               const CZR_Path& path);  // nobody is asked; it is the document's file then
