// Writes long lists on all cores.
#pragma once

#include <functional>

#include "core/xml/XmlWriter.h"

// Calls write(writer, 0) to write(writer, count - 1), several at once; what they write follows in that order.
void ZR_WriteInParallel(CZR_XmlWriter& writer, std::size_t count,
                        const std::function<void(CZR_XmlWriter& writer, std::size_t i)>& write);
