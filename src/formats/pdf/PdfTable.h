// The table of a PDF file, which says where its objects lie.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace pdf {

// The same file with its table written anew behind it, for readers that count its bytes; and so are objects that do not
// say where they end. None: it has no sound table, or not that kind of one.
std::optional<std::string> WithPlainTable(std::string_view file);
bool HasOpenObjects(std::string_view file);

}  // namespace pdf
