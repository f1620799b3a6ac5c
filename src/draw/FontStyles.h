// Which fonts can be read, and which belong together.
#pragma once

#include <memory>

#include "draw/FontFiles.h"

struct _FcPattern;

bool ZR_IsReadableFont(const _FcPattern& font);  // by HarfBuzz; it may still be a bitmap

std::vector<FontFile> ZR_ReadFontStyles(const CZR_Path& path);  // all fonts in that file

// The system's font that is bold, italic or both beyond what this one is: of its family and width, and else as heavy
// and as slanted. Where there is none, the font itself. Any thread.
std::shared_ptr<const FontFile> ZR_FindFontStyle(const FontFile& font, bool bold, bool italic);
