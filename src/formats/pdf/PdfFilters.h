// The bytes of a stream. PoDoFo's own filters know no limit, and some of them give wrong bytes.
#pragma once

#include "formats/pdf/PdfAccess.h"
#include "formats/pdf/PdfBudget.h"
#include "formats/postscript/Filters.h"

namespace pdf {

struct Decoded {
  std::string bytes{};      // what there was before a fault
  bool isWhole = false;     // not so with an unknown filter
  bool isJpeg = false;      // the last filter is left to the reader of pictures
  bool isTooLarge = false;  // for the budget: there are no bytes
};

Decoded DecodeStream(const Object& stream, Budget& budget);
Decoded Inflate(std::string_view packed, Budget& budget);

}  // namespace pdf
