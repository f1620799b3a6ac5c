#include "formats/pdf/PdfFilters.h"

#include "formats/postscript/Filters.h"
#include "raster/codecs/ImageFormats.h"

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

// What PNG expects a byte to be, by its neighbours: nothing, the left one, the one above, the mean of both, or that of
// the three which is nearest to left + above - corner.
int PredictAsPng(int method, int left, int above, int corner) {
  constexpr int kNearest = 4;
  if (method < kNearest) return std::array{0, left, above, (left + above) / 2}[method];
  const auto distance = [guess = left + above - corner](int value) { return std::abs(guess - value); };
  return std::ranges::min({left, above, corner}, {}, distance);
}

// Adds to each byte what PNG expected: only the difference is stored. Changes the bytes in place. Each row begins with
// the number of its method. False: there is no such method.
bool UndoPngPrediction(std::string& bytes, std::size_t rowBytes, std::size_t pixelBytes) {
  const auto at = [&bytes](bool isThere, std::size_t index) { return isThere ? std::uint8_t(bytes[index]) : 0; };
  std::size_t to = 0;
  for (std::size_t from = 0; from < bytes.size();) {
    const int method = std::uint8_t(bytes[from++]);
    if (method > 4) {
      bytes.resize(to);
      return false;
    }
    for (std::size_t x = 0; x < rowBytes && from < bytes.size(); ++x, ++to, ++from) {
      const bool hasLeft = x >= pixelBytes, hasAbove = to >= rowBytes;
      bytes[to] = char(bytes[from] + PredictAsPng(method, at(hasLeft, to - pixelBytes), at(hasAbove, to - rowBytes),
                                                  at(hasLeft && hasAbove, to - rowBytes - pixelBytes)));
    }
  }
  bytes.resize(to);
  return true;
}

// Adds to each sample of a row the same colour's sample before it: only the difference is stored. Samples may be
// smaller than a byte, so the bits that differ between the difference and the sum are flipped.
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

// Makes a TIFF file of one strip, black on white, which libtiff can decode.
Bytes MakeFaxFile(std::string_view data, std::uint32_t width, std::uint32_t height) {
  constexpr std::uint32_t kShort = 3, kLong = 4, kGroup4 = 4;
  // Width, height, bits a pixel; packing, white is 0, where the strip begins; samples a pixel, the strip's rows, bytes.
  const std::array<std::uint32_t, 3> fields[] = {
      {256, kLong, width},    {257, kLong, height}, {258, kShort, 1},
      {259, kShort, kGroup4}, {262, kShort, 0},     {273, kLong, 0},
      {277, kShort, 1},       {278, kLong, height}, {279, kLong, std::uint32_t(data.size())}};
  constexpr std::size_t kStart = 8, kFieldBytes = 12, kEnd = kStart + 2 + std::size(fields) * kFieldBytes + 4;
  Bytes file{'I', 'I', 42, 0, kStart, 0, 0, 0, std::size(fields), 0};
  const auto put = [&file](std::uint32_t value, int bytes) {
    for (; bytes > 0; --bytes, value >>= 8) file.push_back(std::uint8_t(value));
  };
  for (const auto& [tag, type, value] : fields) {
    put(tag, 2);
    put(type, 2);
    put(1, 4);
    put(tag == 273 ? std::uint32_t(kEnd) : value, 4);
  }
  put(0, 4);
  file.insert(file.end(), data.begin(), data.end());
  return file;
}

// Gives one bit a pixel. Only group 4 of the fax codes is read: others are rare.
Decoded ReadFax(std::string_view data, const Object& parameters, double height, Budget& budget) {
  constexpr double kUsualWidth = 1728, kLongest = 1 << 16;
  constexpr double kPixelBytes = 8;  // memory for a pixel while the fax is decoded as a picture
  const double width = parameters["Columns"].GetNumber(kUsualWidth);
  height = parameters["Rows"].GetNumber(height);
  const bool isGroup4 = parameters["K"].GetNumber() < 0 && !parameters["EncodedByteAlign"].IsTrue();
  if (!isGroup4 || std::min(width, height) < 1 || std::max(width, height) > kLongest) return {};
  if (width * height * kPixelBytes > double(GetRoom(budget)) || !budget.Spend(std::size_t(width * height / 64)))
    return {};
  const std::optional<CZR_Image> image = ZR_DecodeImage(MakeFaxFile(data, std::uint32_t(width), std::uint32_t(height)));
  if (!image || image->GetBitsPerPixel() < 24) return {};
  const std::size_t rowBytes = (std::size_t(width) + 7) / 8;
  const bool blackIsOne = parameters["BlackIs1"].IsTrue();
  std::string bits(rowBytes * std::size_t(height), '\0');
  for (long y = 0; y < image->GetHeight(); ++y) {
    for (long x = 0; x < image->GetWidth(); ++x) {
      const bool isBlack = *image->GetPixelAddress(x, y) == 0;
      if (isBlack == blackIsOne) bits[std::size_t(y) * rowBytes + std::size_t(x) / 8] |= char(0x80 >> x % 8);
    }
  }
  return {std::move(bits), true};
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
    const std::string_view name = filters[i].GetName(), packed = i == 0 ? *raw : data.bytes;
    data = name == "CCITTFaxDecode" ? ReadFax(packed, parameters[i], stream["Height"].GetNumber(), budget)
                                    : ApplyFilter(name, parameters[i], packed, budget);
  }
  return data;
}

}  // namespace pdf
