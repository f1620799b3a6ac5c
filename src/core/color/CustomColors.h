// The sixteen colours that the user keeps in the colour picker, and their file.
#pragma once

#include <array>

#include "core/color/Color.h"
#include "core/files/Path.h"
#include "core/files/WriteResult.h"

using CustomColors = std::array<CZR_Color, 16>;

CustomColors ZR_LoadCustomColours(const CZR_Path& path);  // what is missing or cannot be read is white
WriteResult ZR_SaveCustomColours(const CZR_Path& path, const CustomColors& colors);
