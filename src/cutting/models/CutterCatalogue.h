// The cutters that the program knows, and which of them an edition has.
#pragma once

#include "core/settings/SetupFiles.h"
#include "cutting/models/VyrnCutter.h"

// The cutters live as long as the program, each once: the user's settings are kept in them.
std::vector<CZR_VyrnCutter*> ZR_GetCatalogue(InstallerBundle bundle);  // without an installer, all
