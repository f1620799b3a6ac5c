// Writes long lists on all cores.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/xml/XmlWriter.h"

using WriteEntry = std::function<void(CZR_XmlWriter& writer, std::size_t i)>;

// Calls write(writer, 0) to write(writer, count - 1), several at once; what they write follows in that order.
void ZR_WriteInParallel(CZR_XmlWriter& writer, std::size_t count, const WriteEntry& write);

// The same, with a text for each entry: a single text of all would be copied again and again while it grows.
std::vector<std::string> ZR_WriteTexts(std::size_t count, const WriteEntry& write);
