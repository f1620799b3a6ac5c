// Fonts in menus and drop lists, with their samples; and font files that the user adds.
#pragma once

#include "core/Code.h"
#include "text/VyrnFontList.h"

class CZR_ControlDropList;
class CZR_Menu;

inline constexpr Code kFirstFontCommand = 7000;  // and one more for each font of the list of all

// A sample is drawn when its row is seen: no other font is opened.
void ZR_DrawFontsInMenu(CZR_Menu& menu);
// `last`: a name below them, of a font that is not there. Empty: none.
void ZR_FillFontList(CZR_ControlDropList& list, const CZR_VyrnFontList::Fonts& fonts, std::string_view last = {});

void ZR_ShowFontFileDialog();                     // what is loaded is copied to My Fonts
bool ZR_AddFontFiles(const CZR_PathList& paths);  // tells the user; false: not all are fonts
