// The operators of a page's content that change what is imported.
#pragma once

#include <span>

#include "formats/pdf/PdfTokenizer.h"

namespace pdf {

class CZR_PDFParser;

struct Operator {
  enum Kind { Numbers, Any, All };  // of its operands; All: it takes as many as there are

  std::string_view name;
  std::size_t operands;
  void (*run)(CZR_PDFParser& parser, std::span<const Token> operands);
  Kind kind = Numbers;
};

const Operator* FindOperator(std::string_view name);  // null: it plays no part

}  // namespace pdf
