// Finds the characters of shown strings. Texts are not imported, but the user is told of those that he would have seen.
#pragma once

#include <map>

#include "formats/pdf/PdfAccess.h"
#include "formats/pdf/PdfBudget.h"

namespace pdf {

class CZR_PDFParser_CMap {
 public:
  void Parse(std::string_view text, Budget& budget);
  void Map(std::uint32_t low, std::uint32_t high, char32_t first) { m_ranges[low] = {high, first}; }

  std::optional<char32_t> Lookup(std::uint32_t code) const;  // the first one, if the code stands for several characters
  std::size_t GetCodeBytes() const { return m_codeBytes; }   // 0: the map does not say

 private:
  struct Range {
    std::uint32_t high;
    char32_t first;
  };
  std::map<std::uint32_t, Range> m_ranges;  // the keys are the lowest codes
  std::size_t m_codeBytes = 0;
};

// Parts that cannot be read are left out: a code then stands for itself.
class CZR_PDFParser_Font {
 public:
  CZR_PDFParser_Font() = default;
  CZR_PDFParser_Font(const Object& font, Budget& budget);

  std::u32string Decode(std::string_view codes) const;

 private:
  void ReadDifferences(const Object& differences);

  CZR_PDFParser_CMap m_map;
  std::size_t m_codeBytes = 1;
};

}  // namespace pdf
