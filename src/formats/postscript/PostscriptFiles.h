// Reads the files of a PostScript program: the program's own text, strings, and what filters decode from them.
#pragma once

#include "formats/postscript/PostscriptVM.h"

namespace postscript {

std::string_view GetUnread(CZR_PostscriptVM& vm, File& file);
std::string_view TakeBytes(CZR_PostscriptVM& vm, File& file, std::size_t most);

}  // namespace postscript
