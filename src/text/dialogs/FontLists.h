// Shows fonts with their samples in menus and drop lists, and adds the user's font files.
#pragma once

#include "core/Code.h"
#include "text/VyrnFontList.h"

class CZR_ControlDropList;
class CZR_Menu;

inline constexpr Code kFirstFontCommand = 7000;  // the first font's; the other fonts in the list of all follow

// Draws each item as a sample, when it is seen: other fonts are not even opened.
void ZR_DrawFontsInMenu(CZR_Menu& menu);
// `last`: the name of a missing font, to be shown below the others. Empty: there is none.
void ZR_FillFontList(CZR_ControlDropList& list, const CZR_VyrnFontList::Fonts& fonts, std::string_view last = {});

void ZR_ShowFontFileDialog();                     // copies the chosen files to My Fonts
bool ZR_AddFontFiles(const CZR_PathList& paths);  // tells the user what was added; false: some are no fonts
