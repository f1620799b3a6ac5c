// The installed fonts, with what their files say of them. Files that fontconfig knows already are not read.
#pragma once

#include <optional>
#include <vector>

#include "core/files/Path.h"
#include "draw/FontInfo.h"

struct FontFile {
  CZR_String fullName{};  // "Sans Bold Italic"; names are the English ones, if there are any
  CZR_String family{};    // "Sans"
  CZR_String style{};     // "Bold Italic"
  CZR_String postScriptName{};
  unsigned look = 0;  // CZR_FontInfo::kBold and kItalic
  CZR_Path path{};
  int index = 0;  // of the font in its file, as FreeType counts
};

// Gives scalable fonts that texts can be shaped with. Damaged files are skipped.
std::vector<FontFile> ZR_FindSystemFonts();
std::optional<FontFile> ZR_FindSystemFont(std::string_view name);    // by its full or PostScript name, exactly
std::vector<FontFile> ZR_FindFontsInFolder(const CZR_Path& folder);  // without the folders in it
std::optional<FontFile> ZR_ReadFontFile(const CZR_Path& path);       // the first font in it
