/*
 * Cuts PostScript text into comments and tokens by taking pieces off the front of one view; what
 * is left is where the next call goes on. NextToken passes over comments and turns the next piece
 * into a Value, whose names, strings and arrays the interpreter stores. Nested procedures are read
 * by recursion. Operators that read data from the program use the same view, so its exact position
 * after a token matters. Outside procedures a malformed token makes the interpreter fail.
 */
#include "formats/postscript/PostscriptVM_Tokenizer.h"

#include <charconv>

#include "core/text/Ascii.h"
#include "core/text/Numbers.h"
#include "formats/postscript/Filters.h"
#include "formats/postscript/PostscriptVM.h"

namespace postscript {

namespace {

using Tokenizer = CZR_PostscriptVM_Tokenizer;

// ReadToken and ReadProcedure call each other for each nested brace, so this bounds the native
// stack that a program can use up.
constexpr int kDeepestProcedure = 500;

// Regular has to stay 0: kKinds starts out zeroed, and a byte that it does not list counts as part
// of a word, also one above 127.
enum Kind : char { Regular, White, Delimiter };
constexpr auto kKinds = [] {
  std::array<Kind, 256> kinds{};
  for (const char c : {' ', '\t', '\n', '\v', '\f', '\r', '\0'}) kinds[std::size_t(c)] = White;
  for (const char c : std::string_view("%(/<>[]{}")) kinds[std::size_t(c)] = Delimiter;
  return kinds;
}();
Kind KindOf(char c) { return kKinds[std::uint8_t(c)]; }

std::string_view TakeWhile(std::string_view& text, auto belongs) {
  std::size_t count = 0;
  while (count < text.size() && belongs(text[count])) ++count;
  const std::string_view taken(text.data(), count);
  text.remove_prefix(count);
  return taken;
}

// Also reads numbers to another base, such as 16#FF. None: the word is a name.
std::optional<Value> ReadNumber(std::string_view text) {
  // "+5" is 5, but "+-5" keeps its sign and so stays a name.
  if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
  const char first = text[text.size() > 1 && text[0] == '-'];
  // Without this test from_chars would also take words such as "inf" and "nan" for numbers.
  if (!ZR_IsDigit(first) && first != '.') return std::nullopt;
  std::int64_t whole = 0;
  const auto [stop, error] = std::from_chars(text.begin(), text.end(), whole);
  if (stop == text.end()) return error == std::errc() ? whole : ZR_StringToLong(text);
  if (*stop == '#') {
    // For 16#FF, whole is 16 and becomes the radix, then the digits give 255. The exchange leaves
    // 0 in whole, which stays there if the digits overflow.
    const int radix = whole >= 2 && whole <= 36 ? int(std::exchange(whole, 0)) : 0;
    if (radix == 0 || std::from_chars(stop + 1, text.end(), whole, radix).ptr != text.end()) return std::nullopt;
    return whole;
  }
  double real = 0;
  if (std::from_chars(text.begin(), text.end(), real).ptr != text.end()) return std::nullopt;
  return real;
}

// Reads the characters after a backslash.
void TakeEscape(std::string_view& text, std::string& bytes) {
  constexpr std::string_view kLetters = "nrtbf", kMeant = "\n\r\t\b\f";
  if (text[0] == '\r' || text[0] == '\n') {
    TakeLine(text);
    return;
  }
  const std::string_view digits = text.substr(0, 3);
  int code = 0;
  if (ZR_IsDigit(text[0]) && text[0] < '8') {
    // At most three octal digits count, and any other character ends them: \101 is 65, \18 is the
    // byte 1 followed by "8". Of a code above 255 the low eight bits stay.
    text = {std::from_chars(digits.begin(), digits.end(), code, 8).ptr, text.end()};
    return bytes.push_back(char(code));
  }
  const std::size_t letter = kLetters.find(text[0]);
  bytes += letter == kLetters.npos ? text[0] : kMeant[letter];
  text.remove_prefix(1);
}

std::string Unescaped(std::string_view text) {
  std::string bytes;
  bytes.reserve(text.size());
  while (true) {
    bytes += TakeWhile(text, [](char c) { return c != '\\' && c != '\r'; });
    if (text.empty()) return bytes;
    // CR alone and CR LF both become one LF. A lone LF needs no change, so the search above does
    // not stop at it.
    if (text[0] == '\r') {
      TakeLine(text);
      bytes += '\n';
    } else if (text.remove_prefix(1); !text.empty()) {
      TakeEscape(text, bytes);
    }
  }
}

}  // namespace

std::string_view TakeLine(std::string_view& text) {
  const std::string_view line = TakeWhile(text, [](char c) { return c != '\r' && c != '\n'; });
  text.remove_prefix(text.starts_with("\r\n") ? 2 : !text.empty());
  return line;
}

std::string_view TakeWord(std::string_view& text) {
  TakeWhile(text, [](char c) { return KindOf(c) == White; });
  return TakeWhile(text, [](char c) { return KindOf(c) != White; });
}

Comment ReadComment(std::string_view line) {
  std::string_view keyword = TakeWord(line);
  // Arguments may follow the colon without a space: "%%BoundingBox:0 0 9 9" gives the arguments "0
  // 0 9 9". The colon stays with the keyword.
  if (const std::size_t colon = keyword.find(':'); colon != keyword.npos) {
    line = {keyword.begin() + colon + 1, line.end()};
    keyword = keyword.substr(0, colon + 1);
  }
  if (keyword.size() > 3 && keyword.starts_with("%AI") && ZR_IsDigit(keyword[3])) {
    keyword.remove_prefix(3);
    TakeWhile(keyword, ZR_IsDigit);
  }
  return {keyword, line};
}

void Tokenizer::SkipWhiteSpace() {
  TakeWhile(m_rest, [](char c) { return KindOf(c) == White; });
}

bool Tokenizer::Take(std::string_view start) {
  if (!m_rest.starts_with(start)) return false;
  m_rest.remove_prefix(start.size());
  return true;
}

std::string_view Tokenizer::TakeRegular() {
  return TakeWhile(m_rest, [](char c) { return KindOf(c) == Regular; });
}

// Without the mark the whole rest is used up, so a caller that gets none stands at the end of the
// program.
std::optional<std::string_view> Tokenizer::TakeUntil(std::string_view mark) {
  const std::size_t at = m_rest.find(mark);
  const std::string_view before = m_rest.substr(0, at);
  m_rest.remove_prefix(at == m_rest.npos ? m_rest.size() : at + mark.size());
  return at == m_rest.npos ? std::nullopt : std::optional(before);
}

std::optional<Comment> Tokenizer::NextComment() {
  SkipWhiteSpace();
  if (!m_rest.starts_with('%')) return std::nullopt;
  const Comment comment = ReadComment(TakeLine());
  if (comment.keyword == "%ADOBeginClientInjection:") {  // a part that is for other programs
    if (!TakeUntil("%ADOEndClientInjection:")) m_vm.Fail(Error::Syntax);
    TakeLine();
  }
  return comment;
}

// Goes by lines, not tokens, so it can pass over text that is not valid PostScript. A comment may
// start behind other text on its line; for a line without a percent sign, isWanted is asked about
// an empty keyword.
std::optional<Comment> Tokenizer::SkipToComment(const std::function<bool(std::string_view)>& isWanted) {
  while (!m_rest.empty()) {
    const std::string_view line = TakeLine();
    const Comment comment = ReadComment(line.substr(std::min(line.find('%'), line.size())));
    if (isWanted(comment.keyword)) return comment;
  }
  return std::nullopt;
}

std::optional<Value> Tokenizer::NextToken() {
  while (NextComment()) continue;
  if (m_rest.empty()) return std::nullopt;
  const std::optional<Value> token = ReadToken(0);
  if (!token) m_vm.Fail(Error::Syntax);
  return token;
}

Value Tokenizer::ExecutableName(std::string_view text) { return Value(m_vm.Intern(text)).WithExecutable(true); }

// Needs white space and comments to be skipped already and some text to be left; both callers see
// to that. Depth 0 means outside any procedure.
std::optional<Value> Tokenizer::ReadToken(int depth) {
  if (const std::string_view text = TakeRegular(); !text.empty()) {
    // Just one white character, or CR LF, goes with the word, so that an operator finds its data
    // right at GetRest. Inside a procedure nothing runs yet, and the next round skips the space.
    if (depth == 0 && !Take("\r\n") && !m_rest.empty() && KindOf(m_rest[0]) == White) {
      m_rest.remove_prefix(1);  // binary data may follow
    }
    const std::optional<Value> number = ReadNumber(text);
    return number ? number : ExecutableName(text);
  }
  if (Take("/")) return ReadName();
  if (Take("{")) return ReadProcedure(depth + 1);
  // Tried before the single "<" below, which would otherwise take "<<" for the start of a
  // hexadecimal string.
  for (const std::string_view bracket : {"[", "]", "<<", ">>"}) {
    if (Take(bracket)) return Value(m_vm.Intern(bracket)->builtIn);
  }
  const char first = m_rest[0];
  m_rest.remove_prefix(1);
  std::optional<std::string> bytes = first == '(' ? ReadString() : first == '<' ? ReadAngleString() : std::nullopt;
  return bytes ? std::optional(m_vm.NewString(std::move(*bytes))) : std::nullopt;
}

// A name after one slash stands for itself. After two, its present meaning takes its place.
Value Tokenizer::ReadName() {
  const bool isImmediate = Take("/");
  SkipWhiteSpace();
  const Value name = m_vm.Intern(TakeRegular());
  if (!isImmediate) return name;
  const bool staysAName = name.GetString() == "DeviceRGB" || name.GetString() == "DeviceCMYK";
  const Value* const found = staysAName ? nullptr : m_vm.Lookup(name);
  return found ? *found : name.WithExecutable(true);
}

// Malformed tokens in the procedure are left out.
std::optional<Value> Tokenizer::ReadProcedure(int depth) {
  // After this the first Spend below answers false, so the recursion goes no deeper.
  if (depth > kDeepestProcedure) m_vm.Fail(Error::Limit);
  std::vector<Value> elements;
  while (m_vm.Spend(1)) {
    while (NextComment()) continue;
    if (Take("}")) return m_vm.NewArray(std::move(elements)).WithExecutable(true);
    if (m_rest.empty()) break;
    if (const std::optional<Value> token = ReadToken(depth)) elements.push_back(*token);
  }
  return std::nullopt;
}

std::optional<std::string> Tokenizer::ReadString() {
  const std::string_view text = std::exchange(m_rest, {});
  // Nested parentheses belong to the string: from "a(b)c) d" it takes "a(b)c", as the depth goes
  // 1, 2, 1, 0. A backslash skips the character after it, so an escaped parenthesis is not
  // counted. If the string never closes, m_rest stays empty.
  for (std::size_t i = 0, depth = 1; i < text.size(); i += text[i] == '\\' ? 2 : 1) {
    depth += text[i] == '(';
    if (text[i] != ')' || --depth > 0) continue;
    m_rest = text.substr(i + 1);
    return Unescaped(text.substr(0, i));
  }
  return std::nullopt;
}

// Reads what begins with "<": hexadecimal digits, "<~" digits to the base of 85, or XML that stands in a program.
std::optional<std::string> Tokenizer::ReadAngleString() {
  if (Take("~")) {
    const std::optional<std::string_view> text = TakeUntil("~>");
    return text ? ZR_DecodeAscii85Text(*text) : std::nullopt;
  }
  if (Take("?xpacket")) {  // metadata
    TakeLine();
    const char* const start = m_rest.data();
    if (!TakeUntil("<?xpacket end")) return std::nullopt;
    TakeLine();
    return "<?" + std::string(start, m_rest.data());
  }
  if (Take("?")) return ReadString();
  const std::string_view digits =
      TakeWhile(m_rest, [](char c) { return KindOf(c) == White || std::isxdigit(std::uint8_t(c)); });
  return Take(">") ? ZR_DecodeHexText(digits) : std::nullopt;
}

}  // namespace postscript
