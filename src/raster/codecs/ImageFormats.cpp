/*
 * Picks a decoder by the first bytes of a file and hands its picture on only if it has pixels; for
 * writing, a switch picks the encoder, after premultiplied alpha has been undone on a copy. A PNG
 * also gets its background cleared and its transparent pixels whitened here. The codecs share the
 * helpers at the end: ZR_CanHold, which weighs a claimed size against the file's length, and those
 * for resolution, orientation and rows of RGB.
 */
#include "raster/codecs/ImageFormats.h"

#include <algorithm>
#include <cstring>

#include "raster/codecs/Codecs.h"

namespace {

constexpr long kMostPixels = 1L << 29;

// Makes the background transparent: pixels of its colour that are connected with an edge of the picture. Enclosed ones,
// as in white letters, stay. False: there are none.
bool ClearAround(CZR_Image& image, ZR_RGBA background) {
  // A flood fill by runs instead of single pixels: a popped run grows to the left, is cleared up
  // to its right end, and then the rows above and below are searched over the same columns. The
  // image must have 32 bits, as four bytes are compared.
  const long width = image.GetWidth(), height = image.GetHeight();
  const std::uint8_t opaque[] = {background.red, background.green, background.blue, 255};
  const auto isLeft = [&](long x, long y) { return std::memcmp(image.GetPixelAddress(x, y), opaque, 4) == 0; };
  std::vector<CZR_Point<long>> runs;  // the first pixel of each
  const auto findRuns = [&](long from, long end, long y) {
    // A run that began to the left of the range still counts, with its pixel at from; the loop
    // below walks back to its true start.
    for (long x = from; x < end; ++x)
      if (isLeft(x, y) && (x == from || !isLeft(x - 1, y))) runs.push_back({x, y});
  };
  for (long y = 0; y < height; ++y) {
    const bool isEdge = y == 0 || y == height - 1;
    findRuns(0, isEdge ? width : 1, y);
    findRuns(width - 1, width, y);
  }
  const bool hasAny = !runs.empty();
  while (!runs.empty()) {
    auto [from, y] = runs.back();
    runs.pop_back();
    if (!isLeft(from, y)) continue;  // cleared with another run
    while (from > 0 && isLeft(from - 1, y)) --from;
    long end = from;
    // Alpha 0 no longer equals opaque, so a cleared pixel is not found again, which is what ends
    // the loop.
    for (; end < width && isLeft(end, y); ++end) image.GetPixelAddress(end, y)[3] = 0;
    if (y > 0) findRuns(from, end, y - 1);
    if (y + 1 < height) findRuns(from, end, y + 1);
  }
  return hasAny;
}

// The background of a file without alpha is transparent, and what is transparent is white.
std::optional<DecodedImage> DecodePng(FileBytes file) {
  if (ZR_IsImageTooLarge(file)) return std::nullopt;
  std::optional<ZR_RGBA> background;
  std::optional<CZR_Image> image = ZR_DecodePng(file, &background);
  if (!image) return std::nullopt;
  const bool isKeyed = background && !image->HasAlpha();
  if (isKeyed) image->AddAlpha();
  DecodedImage decoded{std::move(*image)};
  if (decoded.image.GetBitsPerPixel() != 32) return decoded;
  if (isKeyed && ClearAround(decoded.image, *background)) decoded.isPlain = false;
  std::uint8_t* pixel = decoded.image.GetPixelAddress(0, 0);
  // Runs after ClearAround, so that what it cleared turns white too.
  for (long left = decoded.image.GetWidth() * decoded.image.GetHeight(); left > 0; --left, pixel += 4) {
    if (pixel[3] == 0) std::fill_n(pixel, 3, 255);
  }
  decoded.image.SetHasAlpha(true);
  return decoded;
}

struct Row {
  ImageFormat format;
  std::string_view start;
  std::optional<DecodedImage> (*decode)(FileBytes file);
};
constexpr Row kRows[] = {
    {ImageFormat::Bmp, "BM", ZR_DecodeBmp},   {ImageFormat::Gif, "GIF", ZR_DecodeGif},
    {ImageFormat::Png, "\x89PNG", DecodePng}, {ImageFormat::Jpeg, "\xFF\xD8", ZR_DecodeJpeg},
    {ImageFormat::Tiff, "II", ZR_DecodeTiff}, {ImageFormat::Tiff, "MM", ZR_DecodeTiff},
};

// Null for fewer than 8 bytes, whatever they begin with. No start in the table begins another one,
// so the order of the rows does not matter.
const Row* FindRow(FileBytes file) {
  const std::string_view text(reinterpret_cast<const char*>(file.data()), file.size());
  const auto row = std::ranges::find_if(kRows, [&](const Row& each) { return text.starts_with(each.start); });
  return file.size() < 8 || row == std::end(kRows) ? nullptr : row;
}

// The size in the header of a PNG; 0, 0 for other files.
CZR_Point<long> GetPngSize(FileBytes file) {
  const auto big = [file](std::size_t at) {
    return long(ZR_ReadLittle(file, at, 1)) << 24 | long(ZR_ReadLittle(file, at + 1, 1)) << 16 |
           long(ZR_ReadLittle(file, at + 2, 1)) << 8 | long(ZR_ReadLittle(file, at + 3, 1));
  };
  const Row* const row = FindRow(file);
  return row && row->format == ImageFormat::Png ? CZR_Point<long>{big(16), big(20)} : CZR_Point<long>{};
}

}  // namespace

std::optional<ImageFormat> ZR_FindImageFormat(FileBytes file) {
  const Row* const row = FindRow(file);
  return row ? std::optional(row->format) : std::nullopt;
}

std::optional<CZR_Image> ZR_DecodeImage(FileBytes file, bool* isPlain) {
  const Row* const row = FindRow(file);
  std::optional<DecodedImage> decoded = row ? row->decode(file) : std::nullopt;
  // A GIF whose end mark comes before any frame decodes to an empty image, which counts as none.
  if (!decoded || decoded->image.IsEmpty()) return std::nullopt;
  if (isPlain) *isPlain = decoded->isPlain;
  return std::move(decoded->image);
}

std::optional<CZR_Image> ZR_LoadImage(const CZR_Path& file) {
  const std::optional<Bytes> bytes = file.ReadWholeFile();
  return bytes ? ZR_DecodeImage(*bytes) : std::nullopt;
}

std::optional<Bytes> ZR_EncodeImage(const CZR_Image& image, ImageFormat format, int quality) {
  constexpr int kPngEffort = 6;  // more takes many times as long, for a few bytes in a hundred
  if (image.IsEmpty()) return std::nullopt;
  // Ends after one step, provided that Unpremultiply takes the mark off the copy.
  if (image.IsPremultiplied()) {
    CZR_Image plain = image;
    plain.Unpremultiply();
    return ZR_EncodeImage(plain, format, quality);
  }
  switch (format) {
    case ImageFormat::Png:
      return image.EncodePng(kPngEffort);
    case ImageFormat::Jpeg:
      return ZR_EncodeJpeg(image, std::clamp(quality, 0, 100));
    case ImageFormat::Tiff:
      return ZR_EncodeTiff(image);
    case ImageFormat::Bmp:
      return ZR_EncodeBmp(image);
    case ImageFormat::MonoBmp:
      return ZR_EncodeMonoBmp(image);
    default:
      return std::nullopt;
  }
}

bool ZR_IsTooLargeForPreview(FileBytes file) {
  constexpr long kLongest = 2000;  // pixels; other programs make larger previews than this one
  const auto [width, height] = GetPngSize(file);
  return std::max(width, height) > kLongest;
}

bool ZR_IsImageTooLarge(FileBytes file) {
  constexpr long kMostPacked = 4096;  // twice of what even a plain black sheet comes to
  // A BMP stores a negative height when its rows run from the top down, so the sign is dropped.
  const auto side = [file](std::size_t at) { return std::abs(long(std::int32_t(ZR_ReadLittle(file, at, 4)))); };
  const auto format = ZR_FindImageFormat(file);
  if (const auto [width, height] = GetPngSize(file); width > 0 && height > 0)
    return !ZR_CanHold(file, width, height, kMostPacked);
  // As doubles the sides cannot overflow: 30000 by 20000 is 600 million, more than 2^29 =
  // 536870912, so it is too large.
  return format == ImageFormat::Bmp && double(side(18)) * double(side(22)) > kMostPixels;
}

bool ZR_CanHold(FileBytes file, long width, long height, long pixelsPerByte) {
  constexpr long kAlways = 1L << 22;  // pixels
  // A file of 1000 bytes at 4096 pixels a byte may hold 4194304 + 4096000 = 8290304 pixels; at a
  // height of 3000 that allows a width of 2763. Dividing by the height avoids a product of the
  // sides that could overflow.
  const long most = std::min(kMostPixels, kAlways + static_cast<long>(file.size()) * pixelsPerByte);
  return width > 0 && height > 0 && width <= most / height;
}

void ZR_SetResolution(CZR_Image& image, double x, double y) {
  // 299.72 becomes 300; 0, negative numbers and NaN fail the comparisons and become 72.
  const auto whole = [](double dpi) { return dpi >= 0.5 && dpi < 1e6 ? static_cast<long>(dpi + 0.5) : 72; };
  image.m_nDpiX = whole(x);
  image.m_nDpiY = whole(y);
}

void ZR_TurnUpright(CZR_Image& image, int orientation) {
  constexpr struct {
    int degrees;
    bool mirror;
  } kSteps[] = {{0, false}, {0, true}, {180, false}, {180, true}, {90, true}, {90, false}, {270, true}, {270, false}};
  if (orientation < 1 || orientation > 8) return;
  // The turn must come before the mirroring: for a quarter turn the other order gives a different
  // picture.
  image.Rotate(kSteps[orientation - 1].degrees);
  if (kSteps[orientation - 1].mirror) image.FlipHorizontal();
  // From 5 on the steps turn by 90 or 270 degrees, so the two resolutions change places with the
  // sides.
  if (orientation >= 5) std::swap(image.m_nDpiX, image.m_nDpiY);
}

void ZR_CopyRowAsRgb(const CZR_Image& image, long y, std::uint8_t* rgb) {
  // With one byte a pixel, apart is 0 and that byte goes to all three channels; otherwise bytes 0,
  // 1 and 2 are taken and a fourth is skipped.
  const long step = image.GetBytesPerPixel(), apart = step == 1 ? 0 : 1;
  const std::uint8_t* from = image.GetPixelAddress(0, y);
  for (long x = image.GetWidth(); x > 0; --x, from += step, rgb += 3)
    for (long channel = 0; channel < 3; ++channel) rgb[channel] = from[channel * apart];
}
