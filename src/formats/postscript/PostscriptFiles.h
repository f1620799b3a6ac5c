// Reads the files of a PostScript program: the program's own text, strings, and what filters decode from them.
#pragma once

#include "formats/postscript/PostscriptVM.h"

namespace postscript {

// Gives all that the file still holds, and leaves it there. If a filter makes it from another file, all is decoded now,
// and the other file goes on behind the data.
std::string_view GetUnread(CZR_PostscriptVM& vm, File& file);
std::string_view TakeBytes(CZR_PostscriptVM& vm, File& file, std::size_t most);  // these are then read

}  // namespace postscript
