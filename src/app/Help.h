// The help document, the program's pages on the web, and its updates. If one cannot be reached, the user is told.
#pragma once

#include "core/Code.h"

enum class WebPage { Shop, Forum, Tutorials, Support };

// False: this copy of the program knows no address for that page, and menus leave it out.
bool ZR_HasWebPage(WebPage page);
bool ZR_HasUpdates();

void ZR_OpenHelpDocument();
void ZR_OpenWebPage(WebPage page);
void ZR_CheckForUpdates();
