// File panels and dropped files speak text; a file's name may be any bytes, as those of old archives are.
#pragma once

#include <string>
#include <string_view>

#include "core/files/Path.h"

// The file that is shown by that name, in which U+FFFD stands for what is no UTF-8. As it is where there is none.
CZR_Path ZR_FindShownFile(std::string_view shown);
// What the desktop and the shell write: a path, also a relative one, or an address of a file. Gives the whole path.
CZR_Path ZR_ReadFileArgument(std::string_view argument);
