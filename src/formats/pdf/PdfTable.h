// Repairs the table of a PDF file that says where its objects lie.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace pdf {

// Gives the file with a new table at its end, for readers that rely on exact positions; objects that do not say where
// they end are written anew, too. None: the file has no sound table, or one of another kind.
std::optional<std::string> WithPlainTable(std::string_view file);
// Whether some object does not say where it ends. PoDoFo would lose it: use WithPlainTable first.
bool HasOpenObjects(std::string_view file);

}  // namespace pdf
