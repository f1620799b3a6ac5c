// The help document, the program's pages on the web, and its updates. What cannot be reached, the user is told.
#pragma once

#include "core/Code.h"

enum class WebPage { Shop, Forum, Tutorials, Support };

// The commands of the menu that this copy of the program has no address for.
std::vector<Code> ZR_GetHelpWithoutAddress();

void ZR_OpenHelpDocument();
void ZR_OpenWebPage(WebPage page);
void ZR_CheckForUpdates();
