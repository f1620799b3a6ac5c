// The documents that were rebuilt after a crash: the user opens them one after another, or throws them all away.
#pragma once

#include <functional>

#include "core/files/Path.h"

CZR_PathList ZR_ListRecoveredDocuments(const CZR_PathList& leftOut);  // the newest first

// Opens the window. Like the list, it shows neither the files in `leftOut` nor those that were opened from here. `open`
// opens the chosen one; false: that has failed, and the file stays in the window.
void ZR_ChooseRecoveredDocuments(const CZR_PathList& leftOut, const std::function<bool(const CZR_Path&)>& open);
