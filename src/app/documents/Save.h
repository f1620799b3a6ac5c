// Saving the current document as a project.
#pragma once

#include "core/files/Path.h"

class CZR_VyrnDocument;
class CZR_VyrnWorkspaceDialog;
struct MovedFile;
struct TaggedProject;

// All are over when they return. False: the user has cancelled, or nothing could be written, which he was told.
bool ZR_Save(CZR_VyrnWorkspaceDialog& window);  // one that has no file of today's format yet is saved as
bool ZR_SaveAs(CZR_VyrnWorkspaceDialog& window);
// What a cut has noted goes into the document's file, if that is still as it was read or written here. Nobody is asked
// or told. False: it could not be written.
bool ZR_SaveNotes(CZR_VyrnDocument& document);
// The library has written them into a file: the document that has it takes them, or the next save would put them back.
void ZR_TakeTags(CZR_VyrnWorkspaceDialog& window, const TaggedProject& tagged);
void ZR_FollowFile(CZR_VyrnWorkspaceDialog& window, const MovedFile& moved);  // or a folder with it
bool ZR_SaveTo(CZR_VyrnWorkspaceDialog& window,
               const CZR_Path& path);  // nobody is asked; it is the document's file then
