#include "formats/pdf/PdfFilters.h"

#include "formats/postscript/Filters.h"

namespace pdf {

namespace {

constexpr std::size_t kBytesPerStep = 8, kMostFilters = 8;

std::size_t GetRoom(const Budget& budget) { return budget.GetFreeBytes() / 2; }

auto SpendOn(Budget& budget) {
  return [&budget](std::size_t bytes) { return budget.Spend(1 + bytes / kBytesPerStep); };
}

Decoded ToDecoded(Unpacked data) {
  return {.bytes = std::move(data.bytes), .isWhole = data.isWhole, .isTooLarge = data.isTooLarge};
}

Decoded Whole(std::optional<std::string> bytes) { return bytes ? Decoded{std::move(*bytes), true} : Decoded{}; }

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
    const std::uint32_t own = ZR_GetSample(read, i, bits), sum = own + ZR_GetSample(read, i - colors, bits);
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
  if (name == "LZWDecode") {
    const bool changesEarly = parameters["EarlyChange"].GetNumber(1) != 0;
    return UndoPrediction(ToDecoded(ZR_DecodeLzw(data, changesEarly, GetRoom(budget), SpendOn(budget))), parameters);
  }
  if (name == "ASCII85Decode" && data.size() < GetRoom(budget) / 2) return Whole(ZR_DecodeAscii85Text(data));
  if (name == "ASCIIHexDecode") return Whole(ZR_DecodeHexText(data.substr(0, data.find('>'))));
  if (name == "RunLengthDecode") return Whole(ZR_DecodeRunLength(data, GetRoom(budget)));
  if (name == "DCTDecode" || name == "Crypt") return {std::string(data), true, name == "DCTDecode"};
  return {};
}

}  // namespace

Decoded Inflate(std::string_view packed, Budget& budget) {
  return ToDecoded(ZR_Inflate(packed, GetRoom(budget), SpendOn(budget)));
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

}  // namespace pdf
