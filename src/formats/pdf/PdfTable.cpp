#include "formats/pdf/PdfTable.h"

#include <fmt/format.h>

#include <charconv>
#include <map>
#include <set>

namespace pdf {

namespace {

constexpr std::string_view kWhite(" \t\r\n\f\0", 6);

struct Entry {
  std::size_t offset = 0, generation = 0;
  bool isUsed = false;
};

class Reader {
 public:
  Reader(std::string_view file, std::size_t at) : m_rest(file.substr(std::min(at, file.size()))) {}

  std::string_view TakeWord() {
    m_rest.remove_prefix(std::min(m_rest.find_first_not_of(kWhite), m_rest.size()));
    const std::string_view word = m_rest.substr(0, m_rest.find_first_of(kWhite));
    m_rest.remove_prefix(word.size());
    return word;
  }
  std::optional<std::size_t> TakeNumber() {
    const std::string_view word = TakeWord();
    std::size_t number = 0;
    const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
    return error == std::errc() && end == word.data() + word.size() ? std::optional(number) : std::nullopt;
  }
  bool Take(std::string_view word) {
    const std::string_view before = m_rest;
    m_rest.remove_prefix(std::min(m_rest.find_first_not_of(kWhite), m_rest.size()));
    const bool isThere = m_rest.starts_with(word);
    if (isThere)
      m_rest.remove_prefix(word.size());
    else
      m_rest = before;
    return isThere;
  }
  std::string_view GetRest() const { return m_rest; }

 private:
  std::string_view m_rest;
};

// Adds a section of the table. Newer sections are read first, so entries that are there already stay. False: the
// section is damaged.
bool ReadSection(Reader& reader, std::map<std::size_t, Entry>& entries) {
  constexpr std::size_t kMost = 10'000'000;
  if (!reader.Take("xref")) return false;
  while (!reader.Take("trailer")) {
    const std::optional<std::size_t> first = reader.TakeNumber(), count = reader.TakeNumber();
    if (!first || !count || *first > kMost) return false;
    for (std::size_t i = 0; i < *count; ++i) {
      const std::optional<std::size_t> offset = reader.TakeNumber(), generation = reader.TakeNumber();
      const std::string_view kind = reader.TakeWord();
      if (!offset || !generation || (kind != "n" && kind != "f")) return false;
      entries.try_emplace(*first + i, Entry{*offset, *generation, kind == "n"});
    }
  }
  return true;
}

// Gives the place of the section before, and removes it from the trailer.
std::optional<std::size_t> TakePrevious(std::string& trailer) {
  constexpr std::string_view kKey = "/Prev";
  const std::size_t at = trailer.find(kKey);
  if (at == trailer.npos) return std::nullopt;
  Reader value(trailer, at + kKey.size());
  const std::string_view rest = value.GetRest();
  const std::size_t start = std::min(rest.find_first_not_of(kWhite), rest.size());
  std::size_t number = 0;
  const auto [end, error] = std::from_chars(rest.data() + start, rest.data() + rest.size(), number);
  trailer.erase(at, std::size_t(end - trailer.data()) - at);
  return error == std::errc() ? std::optional(number) : std::nullopt;
}

struct Table {
  std::map<std::size_t, Entry> entries{};  // empty: the file has no sound table
  std::string trailer{};                   // that of the newest section
};

Table ReadTable(std::string_view file) {
  constexpr std::string_view kStart = "startxref";
  const std::size_t last = file.rfind(kStart);
  std::optional<std::size_t> at = last == file.npos ? std::nullopt : Reader(file, last + kStart.size()).TakeNumber();
  Table table;
  for (std::set<std::size_t> seen; at && seen.insert(*at).second;) {
    Reader reader(file, *at);
    if (!ReadSection(reader, table.entries)) return {};
    std::string trailer(reader.GetRest().substr(0, reader.GetRest().find(kStart)));
    at = TakePrevious(trailer);
    if (table.trailer.empty()) table.trailer = std::move(trailer);
  }
  return table;
}

// Finds objects that the next one follows without an "endobj", as cairo 1.12 writes gradients.
std::map<std::size_t, std::string_view> FindOpenObjects(std::string_view file, const Table& table) {
  std::map<std::size_t, std::size_t> places;
  for (const auto& [number, entry] : table.entries) {
    if (entry.isUsed && entry.offset < file.size()) places.emplace(entry.offset, number);
  }
  std::map<std::size_t, std::string_view> open;
  for (auto place = places.begin(); place != places.end(); ++place) {
    const auto next = std::next(place);
    if (next == places.end()) break;
    const std::string_view text = file.substr(place->first, next->first - place->first);
    const std::size_t last = text.find_last_not_of(kWhite);
    if (last != text.npos && text[last] == '>' && text.rfind("endobj") == text.npos) open.emplace(place->second, text);
  }
  return open;
}

}  // namespace

bool HasOpenObjects(std::string_view file) { return !FindOpenObjects(file, ReadTable(file)).empty(); }

std::optional<std::string> WithPlainTable(std::string_view file) {
  auto [entries, newest] = ReadTable(file);
  if (entries.empty()) return std::nullopt;
  std::string whole(file);
  whole += '\n';
  for (const auto& [number, text] : FindOpenObjects(file, {entries})) {
    entries[number].offset = whole.size();
    whole.append(text).append("endobj\n");
  }
  const std::size_t table = whole.size();
  whole += "xref\n";
  for (const auto& [number, entry] : entries) {
    whole += fmt::format("{} 1\n{:010} {:05} {} \n", number, entry.offset, entry.generation, entry.isUsed ? 'n' : 'f');
  }
  whole += fmt::format("trailer{}\nstartxref\n{}\n%%EOF\n", newest, table);
  return whole;
}

}  // namespace pdf
