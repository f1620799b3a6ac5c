// Finds files by the names that file panels and dropped texts show. These are UTF-8, but a file's name may be any
// bytes, as those from old archives are.
#pragma once

#include <string>
#include <string_view>

#include "core/files/Path.h"

// Gives the file that is shown by that name, in which U+FFFD stands for bytes that are no UTF-8. If there is
// none, gives the name itself.
CZR_Path ZR_FindShownFile(std::string_view shown);
// Gives the whole path for what the desktop or a shell has written: a path, perhaps a relative one,
// or the address of a file.
CZR_Path ZR_ReadFileArgument(std::string_view argument);
