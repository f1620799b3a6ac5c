// How programs read: on from where they stand themselves, from strings, and what filters make of either.
#pragma once

#include "formats/postscript/PostscriptVM.h"

namespace postscript {

std::string_view GetUnread(CZR_PostscriptVM& vm, File& file);
std::string_view TakeBytes(CZR_PostscriptVM& vm, File& file, std::size_t most);

}  // namespace postscript
