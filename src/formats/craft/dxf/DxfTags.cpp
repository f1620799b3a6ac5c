/*
 * Turns a DXF file, as text or binary, into tags, and these into records. The constructor of
 * DxfTags picks a source by the first bytes; ReadAll then calls its Next until the end mark or
 * until nothing more can be read, and keeps the tags that IsKept lets through. A tag with code 0
 * begins a record and gives its type, and the tags up to the next 0 belong to it. The getters
 * search a record from its start, so for a repeated code the single-value ones give the first.
 */
#include "formats/craft/dxf/DxfTags.h"

#include <charconv>
#include <cmath>
#include <optional>

#include "core/io/BitReaderLittleEndian.h"

namespace {

enum class Value { Text, Chunk, Byte, Int16, Int32, Int64, Real };  // Chunk: bytes with their count before them

// What kind of value a code has, by the ranges that the format gives to each kind.
Value ValueOf(int code) {
  using enum Value;
  // Each row holds the last code of its range, so the rows must ascend. Code 62 is above 59 but
  // not above 79, and so is an Int16.
  static constexpr std::pair<int, Value> kUpTo[] = {
      {9, Text},    {59, Real},   {79, Int16},   {89, Text},   {99, Int32},  {109, Text},  {149, Real},
      {159, Text},  {169, Int64}, {179, Int16},  {209, Text},  {239, Real},  {269, Text},  {289, Int16},
      {299, Byte},  {309, Text},  {319, Chunk},  {369, Text},  {389, Int16}, {399, Text},  {409, Int16},
      {419, Text},  {429, Int32}, {439, Text},   {459, Int32}, {469, Real},  {1003, Text}, {1004, Chunk},
      {1009, Text}, {1059, Real}, {1070, Int16}, {1071, Int32}};
  for (const auto& [last, value] : kUpTo) {
    if (code <= last) return value;
  }
  return Text;
}

template <class T>
std::optional<T> Parse(std::string_view text) {
  // std::from_chars takes no plus sign.
  if (text.starts_with('+')) text.remove_prefix(1);
  T value{};
  const auto [end, error] = std::from_chars(text.begin(), text.end(), value);
  // The number must fill the whole text: "12a" gives nothing, not 12.
  return error == std::errc() && end == text.end() ? std::optional(value) : std::nullopt;
}

class TextSource {
 public:
  explicit TextSource(std::string_view file) : m_rest(file.substr(file.starts_with("\xEF\xBB\xBF") ? 3 : 0)) {}

  std::optional<DxfTag> Next() {
    const std::optional<int> code = Parse<int>(TakeLine());
    if (!code || m_rest.empty()) return {};
    const std::string_view text = TakeLine();
    const Value kind = ValueOf(*code);
    if (kind == Value::Text || kind == Value::Chunk) return DxfTag{.code = *code, .text = text};
    // A number that cannot be read becomes NaN and does not end the file; GetInt later gives its
    // standard value for it.
    return DxfTag{.code = *code, .number = Parse<double>(text).value_or(NAN)};
  }

 private:
  std::string_view TakeLine() {
    const std::string_view line = m_rest.substr(0, m_rest.find('\n'));
    // The last line may have no line break, so one more than its size could be past the end.
    m_rest.remove_prefix(std::min(line.size() + 1, m_rest.size()));
    return ZR_Trim(line);
  }

  std::string_view m_rest;
};

class BinarySource {
 public:
  // The length is stated because the text ends in a zero byte, which would otherwise be left out.
  static constexpr std::string_view kMagic{"AutoCAD Binary DXF\r\n\x1A\0", 22};

  // Up to R12, a code has one byte, and later two. The first code is 0 and a word follows it, so the second byte shows
  // which it is.
  explicit BinarySource(std::string_view tags) : m_bytes(tags), m_reader(tags), m_isOld(tags.size() > 1 && tags[1]) {}

  std::optional<DxfTag> Next() {
    constexpr int kLongCodeFollows = 255;
    // In old files 255 announces a code of two bytes: FF E8 03 is 1000. For newer ones 255 is put
    // in here, so that the two bytes are read each time.
    DxfTag tag{.code = m_isOld ? m_reader.ReadUInt8() : kLongCodeFollows};
    if (tag.code == kLongCodeFollows) tag.code = m_reader.ReadUInt16();
    switch (ValueOf(tag.code)) {
      case Value::Text: {
        const std::string_view rest = m_bytes.substr(m_bytes.size() - m_reader.GetRemaining());
        tag.text = rest.substr(0, rest.find('\0'));
        // Passes the closing zero too. If the data ends without one, the tag is dropped.
        if (!m_reader.Skip(std::ssize(tag.text) + 1)) return {};
        break;
      }
      case Value::Chunk:
        m_reader.ReadBytes(m_reader.ReadUInt8());
        break;
      case Value::Byte:
        tag.number = m_reader.ReadUInt8();
        break;
      case Value::Int16:
        // The cast brings back the sign: 0xFFF9 is -7, which as a layer's color means that it is
        // off.
        tag.number = std::int16_t(m_reader.ReadUInt16());
        break;
      case Value::Int32:
        tag.number = m_reader.ReadInt32();
        break;
      case Value::Int64:  // no number of this kind is drawn, so its 8 bytes are only passed
      case Value::Real:
        tag.number = m_reader.ReadDouble();
    }
    return m_reader.Failed() ? std::nullopt : std::optional(tag);
  }

 private:
  std::string_view m_bytes;
  CZR_BitReaderLittleEndian m_reader;
  bool m_isOld;
};

// Whether a tag is of use. Half of a file is handles, heights and the notes of programs.
bool IsKept(int code) {
  constexpr int kLinetype = 6, kLayer = 8, kExtrusionZ = 230, kIsPlotted = 290, kTrueColor = 420;
  return code <= 3 || code == kLinetype || (code >= kLayer && code < 30) || (code >= 40 && code < 80) ||
         (code > 90 && code < 98) || code == kExtrusionZ || code == kIsPlotted || code == kTrueColor;
}

// Gives true when the file is whole: the last tag is then the end mark.
bool ReadAll(auto source, std::vector<DxfTag>& tags) {
  while (const std::optional<DxfTag> tag = source.Next()) {
    // The end mark is kept as well, since it closes the last record.
    if (IsKept(tag->code)) tags.push_back(*tag);
    if (tag->code == 0 && tag->text == "EOF") return true;
  }
  return false;
}

}  // namespace

double DxfRecord::GetNumber(int code, double standard) const {
  const auto tag = std::ranges::find(tags, code, &DxfTag::code);
  return tag == tags.end() ? standard : tag->number;
}

int DxfRecord::GetInt(int code, int standard) const {
  const double number = GetNumber(code, standard);
  // The limit keeps the cast within the range of int. NaN fails the comparison too.
  return std::abs(number) < 2e9 ? int(number) : standard;
}

std::string_view DxfRecord::GetText(int code) const {
  const auto tag = std::ranges::find(tags, code, &DxfTag::code);
  return tag == tags.end() ? std::string_view() : tag->text;
}

std::vector<double> DxfRecord::GetAllNumbers(int code) const {
  std::vector<double> numbers;
  for (const DxfTag& tag : tags) {
    if (tag.code == code) numbers.push_back(tag.number);
  }
  return numbers;
}

std::vector<Point> DxfRecord::GetAllPoints(int code) const {
  std::vector<Point> points;
  for (const DxfTag& tag : tags) {
    if (tag.code == code) points.push_back({tag.number, 0});
    // A y belongs to the last x before it. Without a y it stays 0, and a y before the first x is
    // ignored.
    if (tag.code == code + 10 && !points.empty()) points.back().y = tag.number;
  }
  return points;
}

DxfTags::DxfTags(std::string_view file) {
  // A file of 1.2 million bytes reserves 100000 tags. The cap limits only what is reserved, and
  // the vector can grow beyond it.
  constexpr std::size_t kUsualTagBytes = 12, kMostReserved = 1 << 22;
  m_tags.reserve(std::min(file.size() / kUsualTagBytes, kMostReserved));
  m_isWhole = file.starts_with(BinarySource::kMagic)
                  ? ReadAll(BinarySource(file.substr(BinarySource::kMagic.size())), m_tags)
                  : ReadAll(TextSource(file), m_tags);
  const DxfTag* start = nullptr;
  for (const DxfTag& tag : m_tags) {
    if (tag.code != 0) continue;
    // A record is added when the next one begins, so one that the file breaks off in is left out.
    // The pointers need m_tags to be complete by now.
    if (start) m_records.push_back({start->text, {start + 1, &tag}});
    start = &tag;
  }
}
