/*
 * Holds settings as encoded text by key and shares their file with other running programs. Load
 * fills m_values and m_saved alike; Get and Set then work on m_values, and the difference between
 * the two maps is what this program has changed. Save takes the lock, reads the file again, merges
 * that difference into it and writes the result twice, as the file and as its .good copy. What
 * others have saved is kept in the file but reaches m_values only with the next Load. The type of
 * a value shows in its form: quotes, angle brackets, a number or a bare word.
 */
#include "core/settings/PrefsManager.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <optional>

#include "core/codec/Base64.h"
#include "core/files/AtomicFile.h"
#include "core/files/FileLock.h"
#include "core/settings/MergeLists.h"
#include "core/text/Numbers.h"

namespace {
constexpr std::string_view kFirstLine = "# Settings. A file without its last line counts as damaged.\n";
constexpr std::string_view kDigits = "0123456789";
constexpr std::string_view kLastLine = "# end";

CZR_Path WithSuffix(const CZR_Path& file, std::string_view suffix) {
  return CZR_Path(file.GetPath() + std::string(suffix));
}

// The whole text has to be the number: "1.5" is no long and "12px" no double, while "3" is both.
template <class T>
std::optional<T> ParseNumber(std::string_view text) {
  T value{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return value;
}

// Texts stand in quotes, data in angle brackets as Base64.
std::optional<std::string_view> Inside(std::string_view text, char open, char close) {
  if (text.size() < 2 || text.front() != open || text.back() != close) return std::nullopt;
  return text.substr(1, text.size() - 2);
}

std::optional<std::string> ParseText(std::string_view encoded) {
  const auto inside = Inside(encoded, '"', '"');
  if (!inside) return std::nullopt;
  std::string text;
  for (std::size_t i = 0; i < inside->size(); ++i) {
    char c = (*inside)[i];
    if (c == '"') return std::nullopt;
    if (c == '\\') {
      // A backslash at the end has nothing left to escape, so the value counts as damaged.
      if (++i == inside->size()) return std::nullopt;
      c = (*inside)[i] == 'n' ? '\n' : (*inside)[i];
    }
    text += c;
  }
  return text;
}

std::optional<Bytes> ParseData(std::string_view encoded) {
  const auto inside = Inside(encoded, '<', '>');
  return inside ? std::optional(ZR_Base64Decode(*inside)) : std::nullopt;
}

bool IsValue(std::string_view text) {
  return text == "true" || text == "false" || ParseNumber<double>(text) || ParseText(text) || ParseData(text);
}

using Values = std::map<std::string, std::string, std::less<>>;
using Items = std::vector<Values>;  // by their keys without the number: "w%_name"

// The items of a list in the order of their numbers, which may have gaps.
Items TakeItems(Values& values, const PrefsList& list) {
  // Sorted by number, not by text: as keys, "w10_name" stands before "w2_name".
  std::map<long, Values> items;
  for (auto value = values.lower_bound(list.start); value != values.end() && value->first.starts_with(list.start);) {
    const std::string& key = value->first;
    const std::size_t number = key.find_first_of(kDigits, list.start.size());
    // A key without a digit, such as a count that begins alike, belongs to no item and stays in
    // values.
    if (number == key.npos) {
      ++value;
      continue;
    }
    const std::size_t after = std::min(key.find_first_not_of(kDigits, number), key.size());
    // "w12_name" goes to item 12 as "w%_name". Without their numbers, items are equal when their
    // contents are, wherever they stand in the list; ZR_MergeLists compares them so.
    items[ZR_StringToLong(key.substr(number))][key.substr(0, number) + '%' + key.substr(after)] = value->second;
    value = values.erase(value);
  }
  Items taken;
  for (auto& [number, item] : items) taken.push_back(std::move(item));
  return taken;
}

// The values must have gone through TakeItems, or entries of a longer old list would remain behind
// the new ones.
void PutItems(Values& values, const PrefsList& list, const Items& items) {
  for (std::size_t i = 0; i < items.size(); ++i) {
    for (const auto& [key, value] : items[i]) {
      const std::size_t number = key.find('%');
      // Numbers start from 0 again without gaps: items 0 and 2 are written as "w0_name" and
      // "w1_name".
      values[key.substr(0, number) + std::to_string(i) + key.substr(number + 1)] = value;
    }
  }
  // No count is another thing than none: then the list was never saved.
  if (!items.empty() || values.contains(list.count)) values[std::string(list.count)] = std::to_string(items.size());
}

}  // namespace

struct CZR_PrefsManager::Content {
  explicit Content(const CZR_Path& file) {
    const std::optional<Bytes> bytes = file.ReadWholeFile();
    // A file that is there but cannot be read is not missing: Read then turns to the copy.
    missing = !bytes && !file.FileExists();
    if (!bytes) return;
    bool valid = true;
    std::string_view text = ZR_AsText(*bytes), line;
    for (; !text.empty(); text.remove_prefix(std::min(line.size() + 1, text.size()))) {
      line = text.substr(0, text.find('\n'));
      if (line.empty() || line.starts_with('#')) continue;
      // Splits at the first separator, so a value may contain " = " but a key may not. A bad line
      // is skipped and marks the file, while the rest is still read.
      const std::size_t equals = line.find(" = ");
      if (equals == line.npos || !IsValue(line.substr(equals + 3)))
        valid = false;
      else
        values.insert_or_assign(std::string(line.substr(0, equals)), std::string(line.substr(equals + 3)));
    }
    // Here line still holds the last line read. A file cut short, even between two lines, lacks
    // the mark and is not whole.
    whole = valid && line == kLastLine;
  }

  Values values{};
  bool whole = false;
  bool missing = false;
};

// Reads the settings, or their last good copy if they are damaged. Without one, what can be read of them counts.
CZR_PrefsManager::Content CZR_PrefsManager::Read() const {
  Content content(m_file);
  if (content.whole || content.missing) return content;  // who deletes the file wants to start afresh
  Content copy(WithSuffix(m_file, ".good"));
  if (!copy.whole) return content;
  copy.whole = false;  // the file itself has to be written
  return copy;
}

void CZR_PrefsManager::Load() { m_saved = m_values = Read().values; }

WriteResult CZR_PrefsManager::Save() {
  if (!m_file.GetFolder().IsDirectory()) m_file.GetFolder().CreateFolder();
  // Held until Save returns, so that a program taking the same lock cannot save between our
  // reading and our writing.
  const FileLock lock(m_file);
  Content content = Read();
  // With no changes of ours a good file is left alone and a deleted one is not made again; a
  // damaged one is written even so.
  if (m_values == m_saved && (content.whole || content.missing)) return {};

  Merge(content.values);
  const WriteResult result = Write(content.values);
  // Only after success: otherwise the changes stay pending for the next Save.
  if (result) MarkUnchanged();
  return result;
}

void CZR_PrefsManager::Merge(Values& theirs) const {
  // Working copies: taking the lists out of all three maps leaves the loops below with the plain
  // keys and the counts.
  Values before = m_saved, ours = m_values;
  std::vector<Items> lists;
  for (const PrefsList& list : m_lists) {
    lists.push_back(ZR_MergeLists(TakeItems(before, list), TakeItems(ours, list), TakeItems(theirs, list)));
  }
  for (const auto& [key, value] : before) {
    if (!ours.contains(key)) theirs.erase(key);
  }
  for (const auto& [key, value] : ours) {
    const auto old = before.find(key);
    // Loaded as 1 and still 1 with us, a key that the file now has as 2 stays 2; had we set 3, it
    // would become 3.
    if (old == before.end() || old->second != value) theirs.insert_or_assign(key, value);
  }
  // Comes last, as it replaces the counts that the loops above may have copied from ours.
  for (std::size_t i = 0; i < lists.size(); ++i) PutItems(theirs, m_lists[i], lists[i]);
}

WriteResult CZR_PrefsManager::Write(const Values& values) const {
  std::string text(kFirstLine);
  for (const auto& [key, value] : values) text += key + " = " + value + "\n";
  text += std::string(kLastLine) + "\n";

  for (const CZR_Path& path : {m_file, WithSuffix(m_file, ".good")}) {
    AtomicFile file(path, true);
    file.Write(text);
    // If the file itself fails, we stop before its good copy is touched. A failure of the copy
    // alone is not reported.
    if (const WriteResult result = file.Commit(); !result && path == m_file) return result;
  }
  return {};
}

void CZR_PrefsManager::RemoveKey(std::string_view key) {
  if (const auto found = m_values.find(key); found != m_values.end()) m_values.erase(found);
}

void CZR_PrefsManager::RemoveGroup(std::string_view start) {
  std::erase_if(m_values, [start](const auto& value) { return value.first.starts_with(start); });
}

const std::string* CZR_PrefsManager::Find(std::string_view key) const {
  const auto found = m_values.find(key);
  return found == m_values.end() ? nullptr : &found->second;
}

bool CZR_PrefsManager::Get(std::string_view key, bool& value) const {
  const std::string* text = Find(key);
  if (!text || (*text != "true" && *text != "false")) return false;
  value = *text == "true";
  return true;
}

bool CZR_PrefsManager::Get(std::string_view key, long& value) const {
  const std::string* text = Find(key);
  const auto number = text ? ParseNumber<long>(*text) : std::nullopt;
  if (number) value = *number;
  return number.has_value();
}

bool CZR_PrefsManager::Get(std::string_view key, double& value) const {
  const std::string* text = Find(key);
  const auto number = text ? ParseNumber<double>(*text) : std::nullopt;
  // from_chars also accepts "inf" and "nan".
  if (!number || !std::isfinite(*number)) return false;
  value = *number;
  return true;
}

bool CZR_PrefsManager::Get(std::string_view key, CZR_String& value) const {
  const std::string* encoded = Find(key);
  auto text = encoded ? ParseText(*encoded) : std::nullopt;
  if (text) value = std::move(*text);
  return text.has_value();
}

bool CZR_PrefsManager::Get(std::string_view key, Bytes& value) const {
  const std::string* encoded = Find(key);
  auto bytes = encoded ? ParseData(*encoded) : std::nullopt;
  if (bytes) value = std::move(*bytes);
  return bytes.has_value();
}

namespace {
struct ColorMode {
  char letter;
  std::size_t components;
};
// Get turns a position here into a mode and Encode a mode into a position, so the order must be
// that of CZR_Color's modes.
constexpr ColorMode kColorModes[] = {{'c', 4}, {'r', 3}, {'h', 3}, {'g', 1}};  // by the mode of the colour
}  // namespace

// A colour with too few numbers only sets the mode; without the last one, the opacity stays as it was.
bool CZR_PrefsManager::Get(std::string_view key, CZR_Color& value) const {
  CZR_String text;
  if (!Get(key, text)) return false;
  const std::vector<CZR_String> fields = text.Split(";");
  const auto mode =
      fields.empty() ? std::end(kColorModes) : std::ranges::find(kColorModes, fields[0][0], &ColorMode::letter);
  if (mode == std::end(kColorModes)) return false;

  const auto number = [&](std::size_t i) { return ZR_StringToDouble(fields[i]); };
  value.SetColorMode(static_cast<int>(mode - kColorModes));
  if (fields.size() <= mode->components) return true;
  if (mode->letter == 'c') value.SetCMYK(number(1), number(2), number(3), number(4));
  if (mode->letter == 'r') value.SetRGB(number(1), number(2), number(3));
  if (mode->letter == 'h') value.SetHSV(number(1), number(2), number(3));
  if (mode->letter == 'g') value.SetRGB(number(1), number(1), number(1));
  // In "g;0.5;1;" the grey is field 1 and the opacity field 2.
  if (fields.size() > mode->components + 1) value.fAlpha = number(mode->components + 1);
  return true;
}

std::string CZR_PrefsManager::Encode(bool value) { return value ? "true" : "false"; }
std::string CZR_PrefsManager::Encode(long value) { return std::to_string(value); }
std::string CZR_PrefsManager::Encode(double value) { return std::isfinite(value) ? ZR_ExactText(value) : "0"; }

std::string CZR_PrefsManager::Encode(std::string_view value) {
  std::string text = "\"";
  for (const char c : value) {
    // A line break must be escaped because the file is read line by line.
    if (c == '"' || c == '\\' || c == '\n') text += '\\';
    text += c == '\n' ? 'n' : c;
  }
  return text + '"';
}

std::string CZR_PrefsManager::Encode(const Bytes& value) { return "<" + ZR_Base64Encode(ZR_AsText(value)) + ">"; }

std::string CZR_PrefsManager::Encode(const CZR_Color& value) {
  std::vector<double> numbers;
  const Rgb rgb = value.GetRGB();
  Hsv hsv;
  value.GetHSV(hsv);
  switch (value.nColorMode) {
    case CZR_Color::kCmyk:
      numbers = {value.fCyan, value.fMagenta, value.fYellow, value.fBlack};
      break;
    case CZR_Color::kHsv:
      numbers = {hsv.hue, hsv.saturation, hsv.value};
      break;
    case CZR_Color::kGrey:
      numbers = {rgb.red};
      break;
    default:
      numbers = {rgb.red, rgb.green, rgb.blue};
  }
  numbers.push_back(value.fAlpha);
  // An unknown mode is written as RGB, in step with the default case above.
  const bool known = value.nColorMode >= 0 && value.nColorMode < static_cast<int>(std::size(kColorModes));
  std::string text(1, kColorModes[known ? value.nColorMode : CZR_Color::kRgb].letter);
  for (const double number : numbers) text += ';' + ZR_ExactText(number);
  return Encode(std::string_view(text + ';'));
}
