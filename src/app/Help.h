// The help document, the program's pages on the web, and its updates. What cannot be reached, the user is told.
#pragma once

enum class WebPage { Shop, Forum, Tutorials, Support };

void ZR_OpenHelpDocument();
void ZR_OpenWebPage(WebPage page);
void ZR_CheckForUpdates();
