// Tells which fonts can be read, and finds the bold and italic ones of a family.
#pragma once

#include <memory>
#include <set>
#include <string>

#include "draw/FontFiles.h"

struct _FcPattern;

bool ZR_IsReadableFont(const _FcPattern& font);  // HarfBuzz can read it; it may still be a bitmap font

std::vector<FontFile> ZR_ReadFontStyles(const CZR_Path& path);  // all fonts in that file

// The files of those of the system's fonts that have all the letters. None is read for that.
std::set<std::string> ZR_FindFontFilesWith(const std::set<char16_t>& letters);

// Finds the system's font that is also bold, italic or both: of the same family and width, and otherwise as heavy and
// as slanted. If there is none, it gives the font itself. Any thread.
std::shared_ptr<const FontFile> ZR_FindFontStyle(const FontFile& font, bool bold, bool italic);
