// The operators of a page's content that matter for an import.
#pragma once

#include <span>

#include "formats/pdf/PdfTokenizer.h"

namespace pdf {

class CZR_PDFParser;

struct Operator {
  enum Kind { Numbers, Any, All };  // the kind of its operands; All: it gets however many there are

  std::string_view name;
  std::size_t operands;  // how many it needs
  void (*run)(CZR_PDFParser& parser, std::span<const Token> operands);
  Kind kind = Numbers;
};

const Operator* FindOperator(std::string_view name);  // null: the operator does not matter

}  // namespace pdf
