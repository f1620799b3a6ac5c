// TIFF files: the first picture of any that libtiff can paint is read; ours are not compressed.
#include <tiffio.h>

#include <algorithm>
#include <cstdio>
#include <memory>

#include "raster/codecs/Codecs.h"

namespace {

using Tiff = std::unique_ptr<TIFF, decltype(&TIFFClose)>;

// A file in memory, for libtiff.
struct Stream {
  FileBytes bytes{};  // what is read: the file, or what has been written
  Bytes written{};
  toff_t at = 0;

  // The handle is the Stream itself, so it must not move and must outlive the Tiff, whose closing
  // may still call back into it.
  static Stream& Of(thandle_t handle) { return *static_cast<Stream*>(handle); }
  static toff_t Size(thandle_t handle) { return Of(handle).bytes.size(); }
  static tmsize_t Read(thandle_t handle, void* to, tmsize_t wanted) {
    Stream& stream = Of(handle);
    // Seek lets the position pass the end; cut to the size, the rest is empty there and 0 bytes
    // are read.
    const FileBytes rest = stream.bytes.subspan(std::min<toff_t>(stream.at, Size(handle)));
    const std::size_t count = std::min(rest.size(), static_cast<std::size_t>(wanted));
    std::copy_n(rest.data(), count, static_cast<std::uint8_t*>(to));
    stream.at += count;
    return static_cast<tmsize_t>(count);
  }
  static tmsize_t Write(thandle_t handle, void* from, tmsize_t count) {
    Stream& stream = Of(handle);
    const toff_t start = std::exchange(stream.at, stream.at + static_cast<toff_t>(count));
    // Writing over earlier bytes, as libtiff does with offsets in the header, keeps the size; a
    // gap left by seeking ahead fills with zeros. As resize may move the bytes, the span is taken
    // again below.
    if (stream.at > stream.written.size()) stream.written.resize(stream.at);
    std::copy_n(static_cast<const std::uint8_t*>(from), count, stream.written.data() + start);
    stream.bytes = stream.written;
    return count;
  }
  static toff_t Seek(thandle_t handle, toff_t offset, int whence) {
    toff_t& at = Of(handle).at;
    // A negative offset arrives as a huge unsigned number and the sum wraps round: -4 from
    // position 10 gives 6.
    at = offset + (whence == SEEK_CUR ? at : whence == SEEK_END ? Size(handle) : 0);
    return at;
  }

  // Without this, libtiff 4.5 refuses small tiles that are not compressed.
  static int Map(thandle_t handle, void** start, toff_t* size) {
    *start = const_cast<std::uint8_t*>(Of(handle).bytes.data());
    *size = Size(handle);
    // 1 tells libtiff that the whole file lies in memory, where it may read without calling Read.
    return 1;
  }

  Tiff Open(const char* mode) {
    // 1 means that the message is dealt with, so libtiff does not pass it on to its global
    // handlers, which would print it.
    const auto silent = [](TIFF*, void*, const char*, const char*, va_list) { return 1; };
    const std::unique_ptr<TIFFOpenOptions, decltype(&TIFFOpenOptionsFree)> options(TIFFOpenOptionsAlloc(),
                                                                                   TIFFOpenOptionsFree);
    if (!options) return {nullptr, TIFFClose};
    TIFFOpenOptionsSetErrorHandlerExtR(options.get(), silent, nullptr);
    TIFFOpenOptionsSetWarningHandlerExtR(options.get(), silent, nullptr);
    const auto close = [](thandle_t) { return 0; };
    return {TIFFClientOpenExt("", mode, this, Read, Write, Seek, close, Size, Map, nullptr, options.get()), TIFFClose};
  }
};

// Gives standard if the tag is absent. libtiff writes through an unchecked pointer, so T must be
// the tag's own type: 16 bits for the orientation, 32 for the width, float for a resolution.
template <class T>
T GetField(const Tiff& tiff, std::uint32_t tag, T standard) {
  TIFFGetField(tiff.get(), tag, &standard);
  return standard;
}

// libtiff would multiply plain colours by their alpha, which loses them, so it is told that they are multiplied
// already. True: in this file they really are.
bool KeepColorsAsTheyAre(const Tiff& tiff) {
  std::uint16_t count = 0, *kinds = nullptr;
  if (!TIFFGetField(tiff.get(), TIFFTAG_EXTRASAMPLES, &count, &kinds) || count == 0) return false;
  if (kinds[0] != EXTRASAMPLE_UNASSALPHA) return kinds[0] == EXTRASAMPLE_ASSOCALPHA;
  // A copy, since kinds points into libtiff's own memory, which setting the field replaces.
  std::vector<std::uint16_t> told(kinds, kinds + count);
  told[0] = EXTRASAMPLE_ASSOCALPHA;
  TIFFSetField(tiff.get(), TIFFTAG_EXTRASAMPLES, count, told.data());
  return false;
}

void TakeResolution(const Tiff& tiff, CZR_Image& image) {
  const std::uint16_t unit = GetField<std::uint16_t>(tiff, TIFFTAG_RESOLUTIONUNIT, RESUNIT_NONE);
  // Factor 0 makes a resolution without a unit 0, which ZR_SetResolution turns into 72; 118 per
  // centimetre gives 299.72 and so 300.
  const double factor = unit == RESUNIT_INCH ? 1 : unit == RESUNIT_CENTIMETER ? 2.54 : 0;
  ZR_SetResolution(image, factor * GetField(tiff, TIFFTAG_XRESOLUTION, 0.f),
                   factor * GetField(tiff, TIFFTAG_YRESOLUTION, 0.f));
}

}  // namespace

std::optional<DecodedImage> ZR_DecodeTiff(FileBytes file) {
  constexpr long kMostPacked = 65536;  // an empty row of a fax is one bit
  Stream stream{.bytes = file};
  const Tiff tiff = stream.Open("r");
  if (!tiff) return std::nullopt;
  const std::uint32_t width = GetField(tiff, TIFFTAG_IMAGEWIDTH, 0u), height = GetField(tiff, TIFFTAG_IMAGELENGTH, 0u);
  // Tiles are checked apart from the picture, as a small picture may claim huge ones and libtiff
  // takes memory for a whole tile. Without tiles, 1 by 1 passes.
  const bool tilesFit =
      ZR_CanHold(file, GetField(tiff, TIFFTAG_TILEWIDTH, 1u), GetField(tiff, TIFFTAG_TILELENGTH, 1u), kMostPacked);
  CZR_Image image;
  if (!tilesFit || !ZR_CanHold(file, width, height, kMostPacked) || !image.Create(width, height, 32))
    return std::nullopt;
  // Read before it is overwritten: libtiff is told that the rows are upright, and ZR_TurnUpright
  // then does all of the turning and mirroring.
  const std::uint16_t orientation = GetField<std::uint16_t>(tiff, TIFFTAG_ORIENTATION, ORIENTATION_TOPLEFT);
  TIFFSetField(tiff.get(), TIFFTAG_ORIENTATION, ORIENTATION_TOPLEFT);  // libtiff mirrors, but does not turn
  const bool areMultiplied = KeepColorsAsTheyAre(tiff);
  if (areMultiplied) image.MarkPremultiplied();
  auto* const pixels = reinterpret_cast<std::uint32_t*>(image.GetPixelAddress(0, 0));
  // The last 1 makes libtiff stop at the first error, so a damaged file gives none rather than a
  // picture with holes.
  if (!TIFFReadRGBAImageOriented(tiff.get(), width, height, pixels, ORIENTATION_TOPLEFT, 1)) return std::nullopt;
  image.Unpremultiply();
  // The picture has 32 bits in any case, but counts as having alpha only if some pixel is not
  // opaque.
  image.SetHasAlpha(
      std::any_of(pixels, pixels + std::size_t{width} * height, [](auto p) { return TIFFGetA(p) < 255; }));
  TakeResolution(tiff, image);
  ZR_TurnUpright(image, orientation);
  return DecodedImage{std::move(image)};
}

std::optional<Bytes> ZR_EncodeTiff(const CZR_Image& image) {
  Stream stream;
  stream.written.reserve(image.GetPixels().size() + 4096);
  Tiff tiff = stream.Open("w");
  if (!tiff) return std::nullopt;
  const bool hasAlpha = image.GetBitsPerPixel() == 32;
  const std::pair<std::uint32_t, long> fields[] = {{TIFFTAG_IMAGEWIDTH, image.GetWidth()},
                                                   {TIFFTAG_IMAGELENGTH, image.GetHeight()},
                                                   {TIFFTAG_ORIENTATION, ORIENTATION_TOPLEFT},
                                                   {TIFFTAG_SAMPLESPERPIXEL, hasAlpha ? 4 : 3},
                                                   {TIFFTAG_BITSPERSAMPLE, 8},
                                                   {TIFFTAG_FILLORDER, FILLORDER_MSB2LSB},
                                                   {TIFFTAG_PLANARCONFIG, PLANARCONFIG_CONTIG},
                                                   {TIFFTAG_PHOTOMETRIC, PHOTOMETRIC_RGB},
                                                   {TIFFTAG_RESOLUTIONUNIT, RESUNIT_INCH},
                                                   {TIFFTAG_SAMPLEFORMAT, SAMPLEFORMAT_UINT}};
  // The values pass as variable arguments, where libtiff reads 16-bit tags as int; 32 bits suit
  // both kinds, while a long may be wider.
  for (const auto& [tag, value] : fields) TIFFSetField(tiff.get(), tag, static_cast<std::uint32_t>(value));
  TIFFSetField(tiff.get(), TIFFTAG_XRESOLUTION, static_cast<double>(image.m_nDpiX));
  TIFFSetField(tiff.get(), TIFFTAG_YRESOLUTION, static_cast<double>(image.m_nDpiY));
  // Says that colours are not multiplied by alpha, so an image that is must be unpremultiplied
  // before, as ZR_EncodeImage does. The tag is set after the samples per pixel, against which
  // libtiff checks the count.
  const std::uint16_t alpha = EXTRASAMPLE_UNASSALPHA;
  if (hasAlpha) TIFFSetField(tiff.get(), TIFFTAG_EXTRASAMPLES, 1, &alpha);
  Bytes row(static_cast<std::size_t>(image.GetWidth()) * 4);
  for (long y = 0; y < image.GetHeight(); ++y) {
    if (hasAlpha) {
      std::copy_n(image.GetPixelAddress(0, y), row.size(), row.data());
    } else {
      ZR_CopyRowAsRgb(image, y, row.data());
    }
    if (TIFFWriteScanline(tiff.get(), row.data(), static_cast<std::uint32_t>(y)) != 1) return std::nullopt;
  }
  // Flushed by hand, as closing reports no failure. Closing then comes before the move, as it may
  // still write to the stream.
  if (!TIFFFlush(tiff.get())) return std::nullopt;
  tiff.reset();
  return std::move(stream.written);
}
