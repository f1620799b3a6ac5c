// PNG files. libpng reports an error by a jump: what it may jump over lies outside the function that it returns to.
#include <png.h>

#include <algorithm>
#include <csetjmp>
#include <cstring>

#include "draw/Image.h"

namespace {
constexpr std::size_t kSignature = 8;
constexpr std::size_t kMostPacked = 1032;  // one packed byte gives so many at most

// Holds all that Read needs, so that after a jump ZR_DecodePng still frees the rows, the pixels
// and libpng's structures when it returns.
struct Reader {
  std::span<const std::uint8_t> rest{};
  png_structp png = nullptr;
  png_infop info = nullptr;
  CZR_Image image{};
  std::vector<png_bytep> rows{};
  std::optional<ZR_RGBA> background{};

  // libpng takes null for either pointer here, so this also serves when creating one of them has
  // failed.
  ~Reader() { png_destroy_read_struct(&png, &info, nullptr); }
};

// Lands at the setjmp of Read or Write, whichever is running, and makes it return false. libpng
// requires that an error handler never returns to it.
void Fail(png_structp png, png_const_charp) { longjmp(png_jmpbuf(png), 1); }
void Ignore(png_structp, png_const_charp) {}

void ReadBytes(png_structp png, png_bytep to, std::size_t count) {
  auto& rest = static_cast<Reader*>(png_get_io_ptr(png))->rest;
  // png_error does not return, so memcpy never reads past the end of the data.
  if (count > rest.size()) png_error(png, "too short");
  std::memcpy(to, rest.data(), count);
  // What is left here is also what HoldsItsPixels measures.
  rest = rest.subspan(count);
}

void ReadResolution(Reader& reader) {
  png_uint_32 x = 0, y = 0;
  int unit = PNG_RESOLUTION_UNKNOWN;
  // Without this chunk the image keeps the resolution it was made with, as it does below for a
  // value that rounds to 0.
  if (!png_get_pHYs(reader.png, reader.info, &x, &y, &unit)) return;
  if (unit != PNG_RESOLUTION_METER && std::min(x, y) <= 1) return;  // 1:1 is the shape of a pixel, not an inch
  const auto toDpi = [&](png_uint_32 value) {
    // 3780 pixels a metre give 96.012 + 0.5, cut to 96. Without a unit, the number is taken as
    // dots an inch.
    return unit == PNG_RESOLUTION_METER ? static_cast<long>(value * 0.0254 + 0.5) : static_cast<long>(value);
  };
  if (toDpi(x) > 0) reader.image.m_nDpiX = toDpi(x);
  if (toDpi(y) > 0) reader.image.m_nDpiY = toDpi(y);
}

// Reads the background's colour with 8 bits a channel, as the pixels will have.
void ReadBackground(Reader& reader) {
  png_color_16p color = nullptr;
  if (!png_get_bKGD(reader.png, reader.info, &color)) return;
  const int depth = png_get_bit_depth(reader.png, reader.info);
  const bool isGrey = png_get_color_type(reader.png, reader.info) == PNG_COLOR_TYPE_GRAY;
  const auto channel = [&](png_uint_16 value) {
    // 16-bit values keep their high byte. Small grey values are stretched to the full range: with
    // 4 bits, 7 becomes 7 * 255 / 15 = 119. Palette colours have 8 bits already, whatever the
    // depth of their indices.
    return depth == 16 ? value >> 8 : isGrey ? value * 255 / ((1 << depth) - 1) & 255 : value & 255;
  };
  reader.background = ZR_RGBA(channel(color->red), channel(color->green), channel(color->blue), 255);
}

// A header may promise more pixels than the data can hold: it gets no memory for them.
bool HoldsItsPixels(const Reader& reader) {
  // Called after png_read_info, when the rest starts with the packed pixels and a row still has
  // its size in the file. With 1000 bytes left and 2000 rows, a row may have at most 1000 * 1032 /
  // 2000 = 516 bytes.
  const std::size_t rowBytes = png_get_rowbytes(reader.png, reader.info);
  return rowBytes <= reader.rest.size() * kMostPacked / png_get_image_height(reader.png, reader.info);
}

void AskForPlainPixels(const Reader& reader) {
  // Whatever the file holds comes out as 8-bit RGB, or as RGBA if it has alpha or a transparent
  // colour. Palettes and small greys are expanded.
  png_set_strip_16(reader.png);
  png_set_expand(reader.png);
  png_set_gray_to_rgb(reader.png);
  double gamma = 0;
  // A file gamma of 0.45455 times 2.2 is about 1 and changes nothing; a linear file, with 1.0,
  // gets brighter middle tones.
  if (png_get_gAMA(reader.png, reader.info, &gamma)) png_set_gamma(reader.png, 2.2, gamma);
  png_set_interlace_handling(reader.png);
  // Must follow all the requests above: it makes the channel count and row size in info those of
  // the converted pixels, on which MakeRoom relies.
  png_read_update_info(reader.png, reader.info);
}

bool MakeRoom(Reader& reader) {
  const long height = png_get_image_height(reader.png, reader.info);
  // Three or four channels by now, thus 24 or 32 bits.
  const int bits = png_get_channels(reader.png, reader.info) * 8;
  if (!reader.image.Create(png_get_image_width(reader.png, reader.info), height, bits)) return false;
  reader.image.SetHasAlpha(bits == 32);
  // libpng writes straight into the image through these pointers, so its pixels must not be
  // reallocated before png_read_image is done.
  for (long y = 0; y < height; ++y) reader.rows.push_back(reader.image.GetPixelAddress(0, y));
  return true;
}

bool Read(Reader& reader) {
  if (setjmp(png_jmpbuf(reader.png))) return false;
  png_set_read_fn(reader.png, &reader, ReadBytes);
  // ZR_DecodePng has checked the signature and cut it off. Without this call libpng would look for
  // it in the first chunk.
  png_set_sig_bytes(reader.png, kSignature);
  png_read_info(reader.png, reader.info);
  if (!HoldsItsPixels(reader)) return false;
  ReadResolution(reader);
  // Must come before AskForPlainPixels, after which info no longer tells the file's own depth and
  // colour type, by which the background is scaled.
  ReadBackground(reader);
  AskForPlainPixels(reader);
  if (!MakeRoom(reader)) return false;
  png_read_image(reader.png, reader.rows.data());
  return true;
}

struct Writer {
  Bytes written{};
  Bytes row{};
  png_structp png = nullptr;
  png_infop info = nullptr;

  ~Writer() { png_destroy_write_struct(&png, &info); }
};

void WriteBytes(png_structp png, png_bytep from, std::size_t count) {
  Bytes& written = static_cast<Writer*>(png_get_io_ptr(png))->written;
  written.insert(written.end(), from, from + count);
}

// Divides by 0.0254, rounded, in whole numbers: 96 gives (960000 + 127) / 2 / 127 = 3780, which
// ReadResolution turns back into 96.
png_uint_32 ToPixelsPerMetre(long dpi) { return static_cast<png_uint_32>((dpi * 10000 + 127) / 2 / 127); }

bool Write(Writer& writer, const CZR_Image& image, bool withResolution, int effort) {
  if (setjmp(png_jmpbuf(writer.png))) return false;
  png_set_write_fn(writer.png, &writer, WriteBytes, nullptr);
  png_set_compression_level(writer.png, effort);
  png_set_compression_mem_level(writer.png, 9);
  png_set_IHDR(writer.png, writer.info, static_cast<png_uint_32>(image.GetWidth()),
               static_cast<png_uint_32>(image.GetHeight()), 8,
               image.GetBitsPerPixel() == 32 ? PNG_COLOR_TYPE_RGBA : PNG_COLOR_TYPE_RGB, PNG_INTERLACE_NONE,
               PNG_COMPRESSION_TYPE_DEFAULT, PNG_FILTER_TYPE_DEFAULT);
  if (withResolution)
    png_set_pHYs(writer.png, writer.info, ToPixelsPerMetre(image.m_nDpiX), ToPixelsPerMetre(image.m_nDpiY),
                 PNG_RESOLUTION_METER);
  png_write_info(writer.png, writer.info);
  for (long y = 0; y < image.GetHeight(); ++y) {
    const std::uint8_t* row = image.GetPixelAddress(0, y);
    if (image.GetBitsPerPixel() == 8) {  // each grey becomes red, green and blue, as files have always had them
      // Bytes 0 to 2 come from the first grey, 3 to 5 from the second. WritePng has made the row
      // three times as long as the image is wide.
      for (std::size_t i = 0; i < writer.row.size(); ++i) writer.row[i] = row[i / 3];
      row = writer.row.data();
    }
    png_write_row(writer.png, row);
  }
  png_write_end(writer.png, writer.info);
  return true;
}
}  // namespace

std::optional<CZR_Image> ZR_DecodePng(std::span<const std::uint8_t> png, std::optional<ZR_RGBA>* background) {
  // Something must follow the signature.
  if (png.size() <= kSignature || png_sig_cmp(png.data(), 0, kSignature) != 0) return std::nullopt;
  Reader reader{.rest = png.subspan(kSignature)};
  reader.png = png_create_read_struct(PNG_LIBPNG_VER_STRING, nullptr, Fail, Ignore);
  if (!reader.png) return std::nullopt;
  reader.info = png_create_info_struct(reader.png);
  png_set_option(reader.png, PNG_SKIP_sRGB_CHECK_PROFILE, PNG_OPTION_ON);
  if (!reader.info || !Read(reader)) return std::nullopt;
  // Set only on success, and emptied if the file names no background.
  if (background) *background = reader.background;
  // A member is not moved from by itself: without std::move the pixels would be copied.
  return std::move(reader.image);
}

std::optional<Bytes> CZR_Image::WritePng(bool withResolution, int effort) const {
  if (IsEmpty()) return std::nullopt;
  // PNG stores colours that are not multiplied by alpha. A copy is converted, as this image is
  // const; the second call gets past this test only because Unpremultiply clears the flag.
  if (m_isPremultiplied) {
    CZR_Image straight = *this;
    straight.Unpremultiply();
    return straight.WritePng(withResolution, effort);
  }
  Writer writer;
  if (m_bitsPerPixel == 8) writer.row.resize(static_cast<std::size_t>(m_width) * 3);
  writer.png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, Fail, Ignore);
  if (!writer.png) return std::nullopt;
  writer.info = png_create_info_struct(writer.png);
  if (!writer.info || !Write(writer, *this, withResolution, effort)) return std::nullopt;
  return std::move(writer.written);
}

std::optional<Bytes> CZR_Image::EncodePng(int effort) const { return WritePng(true, effort); }

bool CZR_Image::SavePng(const CZR_Path& path) const {
  // Without a resolution in the file, unlike EncodePng.
  const std::optional<Bytes> png = WritePng(false);
  return png && path.WriteWholeFile({reinterpret_cast<const char*>(png->data()), png->size()});
}

bool CZR_ImagePng::Decode(std::span<const std::uint8_t> png, int bitsPerPixel) {
  std::optional<CZR_Image> image = ZR_DecodePng(png);
  if (!image) return false;
  // Reached only after decoding has succeeded, so a bad file leaves the old picture in place.
  static_cast<CZR_Image&>(*this) = std::move(*image);
  if (bitsPerPixel == 32) AddAlpha();
  // The decoder gives straight colours; WritePng undoes this step when saving.
  Premultiply();
  return true;
}

bool CZR_ImagePng::LoadPngFile(const CZR_Path& path) {
  const std::optional<Bytes> png = path.ReadWholeFile();
  return png && Decode(*png);
}
