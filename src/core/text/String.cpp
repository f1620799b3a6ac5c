#include "core/text/String.h"

#include <fmt/args.h>
#include <fmt/printf.h>

#include <algorithm>

#include "core/resources/Resources.h"
#include "core/text/Ascii.h"

namespace {

constexpr std::string_view kSpace = " \t\n\v\f\r";

constexpr char Lower(char c) { return c >= 'A' && c <= 'Z' ? char(c + ('a' - 'A')) : c; }
constexpr char Upper(char c) { return c >= 'a' && c <= 'z' ? char(c - ('a' - 'A')) : c; }

}  // namespace

std::string ZR_FormatArguments(std::string_view format, std::initializer_list<FormatArgument> args) {
  fmt::dynamic_format_arg_store<fmt::printf_context> store;
  for (const FormatArgument& arg : args) {
    std::visit([&store](const auto& value) { store.push_back(value); }, arg.GetValue());
  }
  try {
    return fmt::vsprintf(std::string(format), store);  // fmt looks at the byte after a last "%"
  } catch (const std::exception&) {
    return std::string(format);
  }
}

CZR_String::CZR_String(TextId id) : CZR_String(ZR_LoadString(id)) {}

bool CZR_String::GetAfterLast(std::string_view separator, CZR_String& after) const {
  if (size() <= separator.size()) return false;
  const std::size_t at = rfind(separator, size() - separator.size() - 1);
  if (at == npos) return false;
  after = CZR_String(substr(at + separator.size()));
  return true;
}

std::vector<CZR_String> CZR_String::Split(std::string_view delimiters) const {
  std::vector<CZR_String> parts;
  std::size_t end = 0;
  for (std::size_t start; (start = find_first_not_of(delimiters, end)) != npos;) {
    end = std::min(find_first_of(delimiters, start), size());
    parts.emplace_back(substr(start, end - start));
  }
  return parts;
}

void CZR_String::MakeLower() { std::ranges::transform(*this, begin(), Lower); }
void CZR_String::MakeUpper() { std::ranges::transform(*this, begin(), Upper); }

void CZR_String::Trim() { assign(ZR_Trim(*this)); }

bool CZR_String::RemoveSuffix(std::string_view suffix) {
  if (size() <= suffix.size() || !ends_with(suffix)) return false;
  DeleteRight(suffix.size());
  return true;
}

void CZR_String::ReplaceAll(std::string_view wanted, std::string_view replacement) {
  if (wanted.empty()) return;
  std::string result;
  std::size_t done = 0;
  for (std::size_t at; (at = find(wanted, done)) != npos; done = at + wanted.size()) {
    result.append(*this, done, at - done).append(replacement);
  }
  if (done == 0) return;
  result.append(*this, done);
  swap(result);
}

void CZR_String::ReplaceUnprintable(char replacement) {
  std::ranges::replace_if(
      *this, [](char c) { return c < '!' || c > '}'; }, replacement);
}

std::string_view ZR_Trim(std::string_view text) {
  const std::size_t start = text.find_first_not_of(kSpace);
  if (start == text.npos) return {};
  return text.substr(start, text.find_last_not_of(kSpace) + 1 - start);
}

bool ZR_IsEqualNoCase(std::string_view a, std::string_view b) { return std::ranges::equal(a, b, {}, Lower, Lower); }

bool ZR_IsBeforeNoCase(std::string_view a, std::string_view b) {
  const auto lower = [](char c) { return static_cast<unsigned char>(Lower(c)); };
  return std::ranges::lexicographical_compare(a, b, {}, lower, lower);
}

CZR_String ZR_Lower(std::string_view text) {
  CZR_String lower(text);
  lower.MakeLower();
  return lower;
}

bool ZR_IsTrue(std::string_view text) { return ZR_IsEqualNoCase(text, "true"); }

bool ZR_IsDigits(std::string_view text) { return std::ranges::all_of(text, ZR_IsDigit); }
