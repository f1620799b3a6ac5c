/*
 * Splits PDF text into tokens, one for each call of Next, which moves m_rest forward past what it
 * has read. Tokens are cut out by Take, which also notes in m_isCutOff when more was wanted than
 * is left. Strings, arrays and dictionaries come out whole, as raw text: GetName and GetBytes
 * resolve escapes only when asked.
 */
#include "formats/pdf/PdfTokenizer.h"

#include <charconv>

#include "formats/postscript/Filters.h"

namespace pdf {

namespace {

bool IsWhite(char c) { return c == ' ' || c == '\n' || c == '\r' || c == '\t' || c == '\f' || c == '\0'; }

bool IsRegular(char c) {
  static const auto table = [] {
    std::array<bool, 256> all;
    for (int i = 0; i < 256; ++i) all[i] = !IsWhite(char(i)) && !std::strchr("()<>[]{}/%", i);
    return all;
  }();
  // A plain char may be negative, so it is made unsigned before it serves as an index.
  return table[std::uint8_t(c)];
}

// Reads a number, or else a keyword. Some writers put two signs before a number, of which the second counts.
Token ReadWord(std::string_view word) {
  Token token{Token::Keyword, word};
  if (word[0] > '9') return token;  // a letter
  // from_chars takes a minus but no plus, so one sign is skipped: "+5" is read from "5", and "--5"
  // from "-5".
  const char *const start = word.data() + (word[0] == '+' || word.starts_with("--")), *end = word.data() + word.size();
  // Reading stops at the first character that does not fit, so "12ab" counts as 12. "-inf" would
  // be read as well, but is not finite and stays a keyword.
  if (std::from_chars(start, end, token.number, std::chars_format::fixed).ec == std::errc() &&
      std::isfinite(token.number))
    token.kind = Token::Number;
  return token;
}

// Reads the escape with which `rest` begins, after its backslash.
void Unescape(std::string_view& rest, std::string& to) {
  constexpr std::string_view kLetters = "nrtbf", kMeant = "\n\r\t\b\f";
  int code = 0;
  // At most three octal digits belong to the escape: of "0531", "053" gives '+' (43), and the "1"
  // stays in the text.
  const std::string_view digits =
      rest.substr(0, std::min<std::size_t>(3, rest.substr(0, 3).find_first_not_of("01234567")));
  if (std::from_chars(digits.begin(), digits.end(), code, 8).ec == std::errc()) {
    to += char(code);
    return rest.remove_prefix(digits.size());
  }
  const std::size_t letter = kLetters.find(rest[0]);
  // An escaped line break adds nothing. A character without a special meaning stands for itself,
  // such as a bracket.
  if (rest[0] != '\n' && rest[0] != '\r') to += letter == kLetters.npos ? rest[0] : kMeant[letter];
  rest.remove_prefix(1);
}

}  // namespace

std::string Token::GetName() const {
  std::string name;
  for (std::size_t i = 0; kind == Name && i < text.size(); ++i) {
    // "A#20B" becomes "A B", while a "#" without hex digits after it is kept.
    const std::string escaped = text[i] == '#' ? ZR_DecodeHexText(text.substr(i + 1, 2)).value_or("") : "";
    name += escaped.empty() ? text[i] : escaped[0];
    i += 2 * escaped.size();
  }
  return name;
}

std::string Token::GetBytes() const {
  if (kind == HexString) return ZR_DecodeHexText(text).value_or("");
  std::string bytes;
  for (std::string_view rest = kind == String ? text : ""; !rest.empty();) {
    const char c = rest[0];
    rest.remove_prefix(1);
    // A backslash at the very end is kept as a byte, since Unescape needs a character to look at.
    if (c == '\\' && !rest.empty())
      Unescape(rest, bytes);
    else
      bytes.push_back(c);
  }
  return bytes;
}

std::optional<Token> Tokenizer::Next() {
  SkipWhiteSpace();
  if (m_rest.empty()) return std::nullopt;
  if (IsRegular(m_rest[0])) return ReadWord(TakeRegular());
  const std::string_view start = Take(m_rest.starts_with("<<") ? 2 : 1);
  if (start == "/") return Token{Token::Name, TakeRegular()};
  if (start == "(") return Token{Token::String, TakeString()};
  if (start == "<") return Token{Token::HexString, Take(m_rest.find('>'), 1)};
  if (start == "[") return Token{Token::Array, TakeNested()};
  if (start == "<<") return Token{Token::Dictionary, TakeNested()};
  // A stray delimiter, such as ")", becomes a keyword of one character, so that reading moves on.
  return Token{Token::Keyword, start};
}

// The image's data may hold anything. They end at an "EI" that stands alone, and is followed by plain text.
void Tokenizer::SkipInlineImage() {
  constexpr std::size_t kGlance = 8;  // bytes after the "EI" that must be text
  const auto isText = [](char c) { return (c >= ' ' && c <= '~') || (c != '\0' && IsWhite(c)); };
  for (auto token = Next(); token && !(token->kind == Token::Keyword && token->text == "ID");) token = Next();
  // The search starts at index 1: this passes the byte after "ID" and makes sure that there is a
  // byte before the "EI".
  std::size_t at = 0;
  while ((at = m_rest.find("EI", at + 1)) != m_rest.npos) {
    const std::string_view after = m_rest.substr(at + 2, kGlance);
    const bool isApart = (IsWhite(m_rest[at - 1]) || m_rest[at - 1] == '>') && (after.empty() || IsWhite(after[0]));
    if (isApart && std::ranges::all_of(after, isText)) break;
  }
  // Without a fitting "EI", the position is npos: all the rest is taken, and the text counts as
  // cut off.
  Take(at, 2);
}

void Tokenizer::SkipWhiteSpace() {
  while (!m_rest.empty() && (IsWhite(m_rest[0]) || m_rest[0] == '%')) {
    m_rest.remove_prefix(m_rest[0] == '%' ? std::min(m_rest.find_first_of("\r\n"), m_rest.size()) : 1);
  }
}

// The delimiter after it is passed.
std::string_view Tokenizer::Take(std::size_t length, std::size_t delimiter) {
  m_isCutOff |= length > m_rest.size();
  const std::string_view taken = m_rest.substr(0, length);
  m_rest.remove_prefix(std::min(taken.size() + delimiter, m_rest.size()));
  return taken;
}

std::string_view Tokenizer::TakeRegular() { return Take(std::ranges::find_if_not(m_rest, IsRegular) - m_rest.begin()); }

std::string_view Tokenizer::TakeString() {
  std::size_t depth = 1;
  for (std::size_t i = 0; i < m_rest.size(); ++i) {
    // Brackets inside a string need no escape if they are balanced, so only the one that brings
    // the depth to 0 ends it.
    if (m_rest[i] == ')' && --depth == 0) return Take(i, 1);
    depth += m_rest[i] == '(';
    i += m_rest[i] == '\\';
  }
  return Take(m_rest.npos);
}

// Up to the end of an array or a dictionary, whatever is in it.
std::string_view Tokenizer::TakeNested() {
  const std::string_view all = m_rest;
  for (std::size_t depth = 1; SkipWhiteSpace(), !m_rest.empty();) {
    const std::size_t length = all.size() - m_rest.size();
    const std::string_view mark = Take(m_rest.starts_with("<<") || m_rest.starts_with(">>") ? 2 : 1);
    // Strings are passed as a whole, as brackets in them must not change the depth.
    if (mark == "(") TakeString();
    if (mark == "<") Take(m_rest.find('>'), 1);
    // Arrays and dictionaries share one depth; which kind of bracket closes which is not checked.
    depth += mark == "[" || mark == "<<";
    if ((mark == "]" || mark == ">>") && --depth == 0) return all.substr(0, length);
  }
  m_isCutOff = true;
  return all;
}

}  // namespace pdf
