// The documents that were rebuilt after a crash: the user opens them one after another, or throws them all away.
#pragma once

#include <functional>

#include "core/files/Path.h"

// Neither lists those that the caller leaves out, nor any that has been opened here.
void ZR_ChooseRecoveredDocuments(const CZR_PathList& leftOut, const std::function<bool(const CZR_Path&)>& open);
