#include "formats/pdf/PdfFilters.h"

#include <zlib.h>

#include "formats/postscript/Filters.h"

namespace pdf {

namespace {

constexpr std::size_t kPiece = 1 << 16, kBytesPerStep = 8, kMostFilters = 8, kUsualRatio = 16;

std::size_t GetRoom(const Budget& budget) { return budget.GetFreeBytes() / 2; }

Decoded Whole(std::optional<std::string> bytes) { return bytes ? Decoded{std::move(*bytes), true} : Decoded{}; }

Decoded DecodeLzw(std::string_view packed, bool changesEarly, Budget& budget) {
  constexpr unsigned kClear = 256, kEnd = 257, kFirst = 258, kCodes = 4096;
  struct Run {  // in what has been written
    std::size_t start, length;
  };
  std::vector<Run> table;
  std::string bytes;
  std::uint32_t waiting = 0;
  unsigned waitingBits = 0;
  for (const std::uint8_t byte : packed) {
    waiting = waiting << 8 | byte;
    const auto bits = std::min(12u, unsigned(std::bit_width(kFirst - 1 + table.size() + changesEarly)));
    if ((waitingBits += 8) < bits) continue;
    const unsigned code = waiting >> (waitingBits -= bits) & ((1u << bits) - 1);
    if (code == kEnd) break;
    if (code == kClear) {
      table.clear();
      continue;
    }
    if (code >= kFirst + table.size()) return {std::move(bytes)};
    const Run run = code < kClear ? Run{0, 1} : table[code - kFirst];
    if (bytes.size() > GetRoom(budget)) return {.isTooLarge = true};
    if (!budget.Spend(1 + run.length / kBytesPerStep)) return {};
    if (kFirst + table.size() < kCodes) table.push_back({bytes.size(), run.length + 1});  // with the next one's first
    for (std::size_t i = 0; i < run.length; ++i) bytes += code < kClear ? char(code) : bytes[run.start + i];
  }
  return {std::move(bytes), true};
}

int PredictAsPng(int method, int left, int above, int corner) {
  if (method < 4) return std::array{0, left, above, (left + above) / 2}[method];
  const auto distance = [guess = left + above - corner](int value) { return std::abs(guess - value); };
  return std::ranges::min({left, above, corner}, {}, distance);
}

// In place. Each row follows the number of its method.
bool UndoPngPrediction(std::string& bytes, std::size_t rowBytes, std::size_t pixelBytes) {
  const auto at = [&bytes](bool isThere, std::size_t index) { return isThere ? std::uint8_t(bytes[index]) : 0; };
  std::size_t to = 0;
  for (std::size_t from = 0; from < bytes.size();) {
    const int method = std::uint8_t(bytes[from++]);
    if (method > 4) return bytes.resize(to), false;
    for (std::size_t x = 0; x < rowBytes && from < bytes.size(); ++x, ++to, ++from) {
      const bool hasLeft = x >= pixelBytes, hasAbove = to >= rowBytes;
      bytes[to] = char(bytes[from] + PredictAsPng(method, at(hasLeft, to - pixelBytes), at(hasAbove, to - rowBytes),
                                                  at(hasLeft && hasAbove, to - rowBytes - pixelBytes)));
    }
  }
  bytes.resize(to);
  return true;
}

void UndoTiffPrediction(std::span<char> row, std::size_t colors, unsigned bits) {
  const std::string_view read(row.data(), row.size());
  for (std::size_t i = colors; i < row.size() * 8 / bits; ++i) {
    const std::uint32_t own = GetSample(read, i, bits), sum = own + GetSample(read, i - colors, bits);
    const std::size_t last = (i + 1) * bits - 1;  // bit
    const std::uint32_t change = ((own ^ sum) & ((1u << bits) - 1)) << (7 - last % 8);
    row[last / 8] ^= char(change);
    if (bits == 16) row[last / 8 - 1] ^= char(change >> 8);
  }
}

Decoded UndoPrediction(Decoded data, const Object& parameters) {
  constexpr double kTiff = 2, kPng = 10, kMost = 1 << 24;
  const auto get = [&](std::string_view key, double otherwise) {
    return std::size_t(std::clamp(parameters[key].GetNumber(otherwise), 1.0, kMost));
  };
  const double predictor = parameters["Predictor"].GetNumber();
  const std::size_t colors = get("Colors", 1), bits = get("BitsPerComponent", 8);
  if (predictor < kTiff) return data;
  if (bits > 16 || !std::has_single_bit(bits)) return {};
  const std::size_t rowBytes = (get("Columns", 1) * colors * bits + 7) / 8;
  if (predictor >= kPng) data.isWhole &= UndoPngPrediction(data.bytes, rowBytes, (colors * bits + 7) / 8);
  for (std::size_t at = 0; predictor == kTiff && at + rowBytes <= data.bytes.size(); at += rowBytes) {
    UndoTiffPrediction(std::span(data.bytes).subspan(at, rowBytes), colors, unsigned(bits));
  }
  return data;
}

Decoded ApplyFilter(std::string_view name, const Object& parameters, std::string_view data, Budget& budget) {
  if (!budget.Spend(data.size() / kBytesPerStep)) return {};
  if (name == "FlateDecode") return UndoPrediction(Inflate(data, budget), parameters);
  if (name == "LZWDecode")
    return UndoPrediction(DecodeLzw(data, parameters["EarlyChange"].GetNumber(1) != 0, budget), parameters);
  if (name == "ASCII85Decode" && data.size() < GetRoom(budget) / 2) return Whole(ZR_DecodeAscii85Text(data));
  if (name == "ASCIIHexDecode") return Whole(ZR_DecodeHexText(data.substr(0, data.find('>'))));
  if (name == "RunLengthDecode") return Whole(ZR_DecodeRunLength(data, GetRoom(budget)));
  if (name == "DCTDecode" || name == "Crypt") return {std::string(data), true, name == "DCTDecode"};
  return {};
}

// Without header and checksum, which writers get wrong. What is longer than expected is measured before it is kept.
Decoded InflateExpecting(std::size_t expected, std::string_view packed, Budget& budget) {
  constexpr std::size_t kHeader = 2;
  z_stream stream{};
  if (packed.size() < kHeader || inflateInit2(&stream, -MAX_WBITS) != Z_OK) return {.isWhole = packed.empty()};
  const std::unique_ptr<z_stream, decltype(&inflateEnd)> end(&stream, inflateEnd);
  stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packed.data() + kHeader));
  stream.avail_in = uInt(packed.size() - kHeader);
  std::string bytes;
  int status = Z_OK;
  while (status == Z_OK) {
    char piece[kPiece];
    stream.next_out = reinterpret_cast<Bytef*>(piece);
    stream.avail_out = kPiece;
    status = inflate(&stream, Z_NO_FLUSH);
    if (stream.total_out <= expected) bytes.append(piece, kPiece - stream.avail_out);
    if (stream.total_out > GetRoom(budget)) return {.isTooLarge = true};
    if (!budget.Spend((kPiece - stream.avail_out) / kBytesPerStep)) return {};
  }
  if (stream.total_out > expected) return InflateExpecting(stream.total_out, packed, budget);
  return {std::move(bytes), status == Z_STREAM_END};
}

}  // namespace

Decoded Inflate(std::string_view packed, Budget& budget) {
  return InflateExpecting(kUsualRatio * packed.size() + kPiece, packed, budget);
}

Decoded DecodeStream(const Object& stream, Budget& budget) {
  const std::optional<std::string_view> raw = stream.GetRawStream();
  const std::vector<Object> filters = stream["Filter"].GetElements();
  std::vector<Object> parameters = stream["DecodeParms"].GetElements();
  parameters.resize(filters.size());
  if (!raw || filters.size() > kMostFilters || !budget.Spend(raw->size() / kBytesPerStep)) return {};
  if (filters.empty()) return {std::string(*raw), true};
  Decoded data{.isWhole = true};
  for (std::size_t i = 0; i < filters.size(); ++i) {
    if (!data.isWhole) return {.isTooLarge = data.isTooLarge};
    data = ApplyFilter(filters[i].GetName(), parameters[i], i == 0 ? *raw : data.bytes, budget);
  }
  return data;
}

std::uint32_t GetSample(std::string_view row, std::size_t index, unsigned bits) {
  if (bits == 8) return std::uint8_t(row[index]);
  const std::size_t first = index * bits, last = first + bits - 1;
  std::uint64_t value = 0;
  for (std::size_t at = first / 8; at <= last / 8; ++at) value = value << 8 | std::uint8_t(row[at]);
  return std::uint32_t(value >> (7 - last % 8) & ((std::uint64_t(1) << bits) - 1));
}

}  // namespace pdf
