// The table of a PDF file, which says where its objects lie.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace pdf {

// The same file with its table written anew behind it, for readers that count its bytes. None: it has no sound one.
std::optional<std::string> WithPlainTable(std::string_view file);

}  // namespace pdf
