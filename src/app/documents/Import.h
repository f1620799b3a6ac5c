// Every file that reaches the main window is sorted by its kind: projects are opened, all else is imported.
#pragma once

#include <functional>
#include <map>

#include "core/files/Path.h"
#include "core/threads/Job.h"
#include "document/objects/VyrnObject.h"

class CZR_VyrnWorkspaceDialog;

// Makes an object of a file, on a worker thread. Null: it cannot be read.
using Importer = std::function<ObjectPtr(const CZR_Path& file, CZR_VyrnProgress& progress)>;
std::map<CZR_String, Importer>& ZR_Importers();  // by ending, in lower case; whoever starts the program fills it in

// False: nothing came of it. The user was told why, unless he has cancelled.
bool ZR_OpenFile(CZR_VyrnWorkspaceDialog& window, const CZR_Path& path);

void ZR_ShowOpenDialog(CZR_VyrnWorkspaceDialog& window);    // projects
void ZR_ShowImportDialog(CZR_VyrnWorkspaceDialog& window);  // projects come into the current document
void ZR_ShowImageDialog(CZR_VyrnWorkspaceDialog& window);
