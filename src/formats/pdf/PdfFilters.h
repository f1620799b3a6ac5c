// Decodes the bytes of a stream. PoDoFo's own filters have no limit, and some of them give wrong bytes.
#pragma once

#include "formats/pdf/PdfAccess.h"
#include "formats/pdf/PdfBudget.h"
#include "formats/postscript/Filters.h"

namespace pdf {

struct Decoded {
  std::string bytes{};      // as far as there was no fault
  bool isWhole = false;     // also false after an unknown filter
  bool isJpeg = false;      // still a JPEG file: the reader of pictures decodes that
  bool isTooLarge = false;  // for the budget: `bytes` is empty
};

Decoded DecodeStream(const Object& stream, Budget& budget);
Decoded Inflate(std::string_view packed, Budget& budget);

}  // namespace pdf
