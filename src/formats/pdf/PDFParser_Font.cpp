/*
 * Turns the bytes of a shown string into characters. The constructor fills one map, first from the
 * names in the encoding's Differences, then from a collection's published map or, without that,
 * from the font's own ToUnicode stream. Parse charges the budget for the text and for its entries,
 * and stops early if that refuses. Decode then only reads: it cuts the string into codes of
 * m_codeBytes and looks them up.
 */
#include "formats/pdf/PDFParser_Font.h"

#include <fmt/format.h>

#include "core/files/Path.h"
#include "formats/pdf/PdfFilters.h"
#include "formats/pdf/PdfTokenizer.h"

namespace pdf {

namespace {

constexpr std::size_t kLongestCode = 4, kRangeBytes = 64;

std::uint32_t ToCode(std::string_view bytes) {
  bytes = bytes.substr(0, kLongestCode);
  return bytes.empty() ? 0 : ZR_GetSample(bytes, 0, unsigned(8 * bytes.size()));
}

char32_t ToCharacter(const Token& utf16) { return ToCode(utf16.GetBytes().substr(0, 2)); }

// The published map of one of Adobe's collections, where poppler-data has it. Empty: it is none of them.
std::string ReadCollectionMap(const Object& font) {
  constexpr std::string_view kCollections[] = {"CNS1", "GB1", "Japan1", "Korea1", "KR"};
  const std::vector<Object> descendants = font["DescendantFonts"].GetElements();
  const Object system = descendants.empty() ? Object() : descendants.back()["CIDSystemInfo"];
  const std::string ordering = system["Ordering"].GetString();
  if (system["Registry"].GetString() != "Adobe" || !std::ranges::count(kCollections, ordering)) return {};
  const CZR_Path file(fmt::format("/usr/share/poppler/cMap/Adobe-{0}/Adobe-{0}-UCS2", ordering));
  return std::string(ZR_AsText(file.ReadWholeFile().value_or(Bytes())));
}

}  // namespace

// A map has sections: "beginbfchar" lists codes with their characters, and "beginbfrange" lists ranges, each with the
// character of its first code, or with an array of all.
void CZR_PDFParser_CMap::Parse(std::string_view text, Budget& budget) {
  if (!budget.Spend(text.size())) return;
  std::string_view section;
  std::vector<Token> entry;
  Tokenizer tokens(text);
  while (const std::optional<Token> token = tokens.Next()) {
    if (token->kind == Token::Keyword) {
      // An "endbfchar" becomes the section, too, so what follows it matches no list and is
      // dropped. Clearing the entry also removes the count that stands before "beginbfchar".
      section = token->text;
      entry.clear();
      continue;
    }
    entry.push_back(*token);
    if (entry.size() < (section == "beginbfrange" ? 3 : 2)) continue;
    if (!budget.Hold(kRangeBytes)) return;
    std::uint32_t low = ToCode(entry[0].GetBytes());
    // The length of the range's upper end is taken as that of a code; the last such range counts.
    if (section == "begincodespacerange") m_codeBytes = std::min(entry[1].GetBytes().size(), kLongestCode);
    if (section == "beginbfchar") Map(low, low, ToCharacter(entry[1]));
    if (section == "beginbfrange") {
      const std::uint32_t high = ToCode(entry[1].GetBytes());
      if (entry[2].kind != Token::Array) Map(low, high, ToCharacter(entry[2]));
      Tokenizer list(entry[2].kind == Token::Array ? entry[2].text : "");
      for (auto each = list.Next(); each && low <= high && budget.Hold(kRangeBytes); each = list.Next(), ++low) {
        Map(low, low, ToCharacter(*each));
      }
    }
    entry.clear();
  }
}

std::optional<char32_t> CZR_PDFParser_CMap::Lookup(std::uint32_t code) const {
  // The last range that starts at or below the code is the one checked. If 3 to 10 begin with 'A',
  // code 5 gives 'A' + 2 = 'C', and 11 gives none.
  const auto after = m_ranges.upper_bound(code);
  if (after == m_ranges.begin()) return std::nullopt;
  const auto& [low, range] = *std::prev(after);
  return code <= range.high ? std::optional<char32_t>(range.first + (code - low)) : std::nullopt;
}

CZR_PDFParser_Font::CZR_PDFParser_Font(const Object& font, Budget& budget) {
  // Comes first, so that an entry of the map read below replaces one with the same lowest code.
  ReadDifferences(font["Encoding"]["Differences"]);
  const std::string collection = ReadCollectionMap(font);
  m_map.Parse(collection.empty() ? DecodeStream(font["ToUnicode"], budget).bytes : collection, budget);
  // Must not become 0, or the loop in Decode would not advance. Other fonts keep 1, whatever their
  // map says.
  if (font["Subtype"].GetName() == "Type0") m_codeBytes = m_map.GetCodeBytes() ? m_map.GetCodeBytes() : 2;
}

// Of the glyphs' names, only "space" and single letters are understood.
void CZR_PDFParser_Font::ReadDifferences(const Object& differences) {
  constexpr char32_t kUnknown = 0xFFFD;
  std::uint8_t code = 0;
  for (const Object& each : differences.GetElements()) {
    if (const std::string_view name = each.GetName(); name.empty()) {
      // A number sets the next code, and each name uses up one: [65 /A /space 97 /b] maps 65, 66
      // and 97.
      code = std::uint8_t(std::clamp(each.GetNumber(), 0.0, 255.0));
    } else {
      m_map.Map(code, code, name == "space" ? U' ' : name.size() == 1 ? char32_t(std::uint8_t(name[0])) : kUnknown);
      ++code;
    }
  }
}

std::u32string CZR_PDFParser_Font::Decode(std::string_view codes) const {
  std::u32string text;
  for (std::size_t at = 0; at < codes.size(); at += m_codeBytes) {
    // A string may end inside a code: 5 bytes with 2 for each code give 3 codes, the last one from
    // a single byte.
    const std::uint32_t code = ToCode(codes.substr(at, m_codeBytes));
    if (const char32_t character = m_map.Lookup(code).value_or(code)) text += character;
  }
  return text;
}

}  // namespace pdf
