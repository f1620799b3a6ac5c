// Saving the current document as a project.
#pragma once

#include "core/files/Path.h"

class CZR_VyrnDocument;
class CZR_VyrnWorkspaceDialog;
struct MovedFile;
struct TaggedProject;

// Each of these returns when the file is written. False: the user has cancelled, or was told why
// nothing could be written.
bool ZR_Save(CZR_VyrnWorkspaceDialog& window);  // asks for a file if there is none yet, or only one of an older format
bool ZR_SaveAs(CZR_VyrnWorkspaceDialog& window);
// Called when a document is closed that was cut, but not edited, since it was saved. Writes what the cut has noted,
// such as its material, into the file, if nobody else has changed that since. Nobody is asked or told. False: it was
// not written.
bool ZR_SaveNotes(CZR_VyrnDocument& document);
// The library has written new tags into a project's file. If that project is open, its document takes them, too, or the
// next save would put the old ones back.
void ZR_TakeTags(CZR_VyrnWorkspaceDialog& window, const TaggedProject& tagged);
// For a project's file that has moved, or a folder around it.
void ZR_FollowFile(CZR_VyrnWorkspaceDialog& window, const MovedFile& moved);
// Asks nothing. That is the document's file from then on.
bool ZR_SaveTo(CZR_VyrnWorkspaceDialog& window, const CZR_Path& path);
