// The cutters that the program knows. Some makers ship it with an installer of their own, which names a bundle: that
// edition offers only the cutters in it.
#pragma once

#include "core/settings/SetupFiles.h"
#include "cutting/models/VyrnCutter.h"

// The cutters live as long as the program, each once: the user's settings are kept in them.
std::vector<CZR_VyrnCutter*> ZR_GetCatalogue(InstallerBundle bundle);  // None: all
