// JPEG files. libjpeg reports an error by a jump: what it may jump over lies outside the functions that it leaves.
#include <libexif/exif-data.h>

#include <csetjmp>
#include <cstdio>
#include <cstdlib>
#include <cstring>
// These two need <cstdio> before them.
#include <jerror.h>
#include <jpeglib.h>

#include "raster/codecs/Codecs.h"
#include "raster/codecs/ColorProfileTransform.h"
#include "raster/codecs/JpegSamples.h"

namespace {

constexpr int kExifMarker = JPEG_APP0 + 1, kProfileMarker = JPEG_APP0 + 2;
constexpr int kPerInch = 1, kPerCentimetre = 2;  // JFIF's units

// The jump target is only good while the function that called setjmp still runs, so ReadHeader,
// ReadPixels, ReadSamples and Write each set it before their first call into libjpeg.
struct Errors : jpeg_error_mgr {
  std::jmp_buf jump{};
  bool ranOut = false;  // of bytes

  Errors() {
    jpeg_std_error(this);
    error_exit = [](j_common_ptr codec) { std::longjmp(static_cast<Errors*>(codec->err)->jump, 1); };
    // A file may lack its last marker, but none of its pixels.
    emit_message = [](j_common_ptr codec, int) {
      Errors& errors = *static_cast<Errors*>(codec->err);
      // At the end of the bytes libjpeg makes up an end marker. That alone is let pass; a marker
      // hit while pixels still need bits, after the bytes ran out, means that pixels are missing,
      // and is made an error.
      if (errors.msg_code == JWRN_JPEG_EOF) errors.ranOut = true;
      if (errors.msg_code == JWRN_HIT_MARKER && errors.ranOut) errors.error_exit(codec);
    };
  }
};

class CZR_ExifReader {
 public:
  explicit CZR_ExifReader(const jpeg_decompress_struct& jpeg) {
    for (jpeg_saved_marker_ptr marker = jpeg.marker_list; marker && !m_data; marker = marker->next) {
      // Other data than Exif, such as XMP, comes in the same marker, so its start is compared; the
      // length is checked first, as memcmp reads four bytes.
      if (marker->marker == kExifMarker && marker->data_length > 6 && std::memcmp(marker->data, "Exif", 4) == 0)
        m_data.reset(exif_data_new_from_data(marker->data, marker->data_length));
    }
  }
  int GetOrientation() const { return GetShort(EXIF_TAG_ORIENTATION); }
  double GetResolution(ExifTag tag) const {  // dots an inch; 0: the file states none
    constexpr int kCentimetres = 3;
    const std::uint8_t* const data = Find(tag, EXIF_FORMAT_RATIONAL);
    const ExifRational ratio = data ? exif_get_rational(data, exif_data_get_byte_order(m_data.get())) : ExifRational{};
    if (ratio.denominator == 0) return 0;
    // 118 per centimetre is 118 * 2.54 = 299.72 an inch. The factor is a double and multiplies
    // first, so 145 / 2 stays 72.5 and is not cut to 72.
    return (GetShort(EXIF_TAG_RESOLUTION_UNIT) == kCentimetres ? 2.54 : 1) * ratio.numerator / ratio.denominator;
  }

 private:
  // The exif_get functions read raw bytes and know no length, so an entry of another format, or
  // one that is too short, counts as absent.
  const std::uint8_t* Find(ExifTag tag, ExifFormat format) const {
    const ExifEntry* const entry = m_data ? exif_content_get_entry(m_data->ifd[EXIF_IFD_0], tag) : nullptr;
    return entry && entry->format == format && entry->size >= exif_format_get_size(format) ? entry->data : nullptr;
  }
  int GetShort(ExifTag tag) const {
    const std::uint8_t* const data = Find(tag, EXIF_FORMAT_SHORT);
    return data ? exif_get_short(data, exif_data_get_byte_order(m_data.get())) : 0;
  }

  std::unique_ptr<ExifData, decltype(&exif_data_unref)> m_data{nullptr, exif_data_unref};
};

// Frees what libjpeg took, also after a jump, because it lives in the caller of the functions that
// jump. The zeroed jpeg lets the destructor run even if jpeg_create_decompress failed. The profile
// comes from malloc, hence std::free.
struct Reader {
  Errors errors{};
  jpeg_decompress_struct jpeg{};
  JOCTET* profile = nullptr;
  unsigned profileSize = 0;

  ~Reader() {
    jpeg_destroy_decompress(&jpeg);
    std::free(profile);
  }
  bool HasInks() const { return jpeg.out_color_space == JCS_CMYK; }
};

// The error handler is set first, as even creating can fail; markers must be asked for before the
// header is read, or they are dropped. The file's bytes are not copied, so they must outlive the
// reading.
bool ReadHeader(Reader& reader, FileBytes file) {
  jpeg_decompress_struct& jpeg = reader.jpeg;
  jpeg.err = &reader.errors;
  if (setjmp(reader.errors.jump)) return false;
  jpeg_create_decompress(&jpeg);
  jpeg_mem_src(&jpeg, file.data(), file.size());
  jpeg_save_markers(&jpeg, kExifMarker, 0xFFFF);
  jpeg_save_markers(&jpeg, kProfileMarker, 0xFFFF);
  jpeg_read_header(&jpeg, TRUE);
  // libjpeg chooses CMYK itself for files in CMYK or YCCK; everything else, greys included, is
  // asked for as RGB, and its profile is not read.
  if (reader.HasInks()) {
    jpeg_read_icc_profile(&jpeg, &reader.profile, &reader.profileSize);
  } else {
    jpeg.out_color_space = JCS_RGB;
  }
  return ZR_CanHold(file, jpeg.image_width, jpeg.image_height, 1024);
}

bool ReadPixels(Reader& reader, CZR_Image& image, const CZR_ColorProfileTransform& transform, Bytes& inks) {
  jpeg_decompress_struct& jpeg = reader.jpeg;
  if (setjmp(reader.errors.jump)) return false;
  jpeg_start_decompress(&jpeg);
  // Starting reads all passes of a progressive file, so ranOut is settled by now; in other files a
  // lack shows while the rows are read.
  if (jpeg.progressive_mode && reader.errors.ranOut) return false;  // whole passes may be missing
  for (long y = 0; y < image.GetHeight(); ++y) {
    JSAMPROW row = reader.HasInks() ? inks.data() : image.GetPixelAddress(0, y);
    if (jpeg_read_scanlines(&jpeg, &row, 1) != 1) return false;
    if (!reader.HasInks()) continue;
    // Adobe stores inks inverted, with 255 for none. Convert takes 0 for none, so 255 becomes 0
    // and gives white.
    if (jpeg.saw_Adobe_marker)
      for (std::uint8_t& ink : inks) ink = 255 - ink;
    transform.Convert(inks.data(), image.GetPixelAddress(0, y), jpeg.output_width);
  }
  return true;
}

void TakeResolution(const jpeg_decompress_struct& jpeg, const CZR_ExifReader& exif, CZR_Image& image) {
  // JFIF goes before Exif, which is asked only if the density has no unit. If Exif has none
  // either, 0 goes on and becomes 72.
  if (jpeg.density_unit != kPerInch && jpeg.density_unit != kPerCentimetre)
    return ZR_SetResolution(image, exif.GetResolution(EXIF_TAG_X_RESOLUTION),
                            exif.GetResolution(EXIF_TAG_Y_RESOLUTION));
  const double factor = jpeg.density_unit == kPerInch ? 1 : 2.54;
  ZR_SetResolution(image, jpeg.X_density * factor, jpeg.Y_density * factor);
}

bool ReadSamples(Reader& reader, JpegSamples& read) {
  jpeg_decompress_struct& jpeg = reader.jpeg;
  if (setjmp(reader.errors.jump)) return false;
  jpeg_start_decompress(&jpeg);
  if (jpeg.progressive_mode && reader.errors.ranOut) return false;
  const std::size_t rowBytes = std::size_t{jpeg.output_width} * std::size_t(jpeg.output_components);
  // The samples must hold exactly height * rowBytes, or the last row would be written past their
  // end: 100 pixels of 3 components take 300 bytes a row.
  for (std::size_t at = 0; at < read.samples.size(); at += rowBytes) {
    JSAMPROW row = read.samples.data() + at;
    if (jpeg_read_scanlines(&jpeg, &row, 1) != 1) return false;
  }
  return true;
}

struct Writer {
  Errors errors{};
  jpeg_compress_struct jpeg{};
  unsigned char* written = nullptr;
  unsigned long size = 0;
  Bytes row{};

  ~Writer() {
    jpeg_destroy_compress(&jpeg);
    std::free(written);
  }
};

bool Write(Writer& writer, const CZR_Image& image, int quality) {
  jpeg_compress_struct& jpeg = writer.jpeg;
  jpeg.err = &writer.errors;
  if (setjmp(writer.errors.jump)) return false;
  jpeg_create_compress(&jpeg);
  jpeg_mem_dest(&jpeg, &writer.written, &writer.size);
  jpeg.image_width = static_cast<JDIMENSION>(image.GetWidth());
  jpeg.image_height = static_cast<JDIMENSION>(image.GetHeight());
  jpeg.input_components = 3;
  jpeg.in_color_space = JCS_RGB;
  // Needs in_color_space and resets quality and density, so those come after it.
  jpeg_set_defaults(&jpeg);
  jpeg_set_quality(&jpeg, quality, TRUE);
  if (image.m_nDpiX != 72 || image.m_nDpiY != 72) {  // 72 is what a file without a resolution has
    jpeg.density_unit = kPerInch;
    jpeg.X_density = static_cast<UINT16>(image.m_nDpiX);
    jpeg.Y_density = static_cast<UINT16>(image.m_nDpiY);
  }
  jpeg_start_compress(&jpeg, TRUE);
  for (long y = 0; y < image.GetHeight(); ++y) {
    JSAMPROW row = writer.row.data();
    ZR_CopyRowAsRgb(image, y, row);
    jpeg_write_scanlines(&jpeg, &row, 1);
  }
  // Writes out the last bytes and the end marker and sets size, which is not final before.
  jpeg_finish_compress(&jpeg);
  return true;
}

}  // namespace

std::optional<DecodedImage> ZR_DecodeJpeg(FileBytes file) {
  Reader reader;
  const jpeg_decompress_struct& jpeg = reader.jpeg;
  CZR_Image image;
  if (!ReadHeader(reader, file) || !image.Create(jpeg.image_width, jpeg.image_height, 24)) return std::nullopt;
  const CZR_ExifReader exif(jpeg);
  TakeResolution(jpeg, exif, image);
  const CZR_ColorProfileTransform transform(PixelKind::Cmyk, {reader.profile, reader.profileSize});
  Bytes inks(std::size_t{4} * jpeg.image_width);
  if (!ReadPixels(reader, image, transform, inks)) return std::nullopt;
  // Comes after TakeResolution, as a quarter turn swaps the two resolutions.
  ZR_TurnUpright(image, exif.GetOrientation());
  return DecodedImage{std::move(image), !reader.HasInks() && exif.GetOrientation() <= 1};
}

std::optional<JpegSamples> ZR_ReadJpegSamples(FileBytes file) {
  Reader reader;
  jpeg_decompress_struct& jpeg = reader.jpeg;
  if (!ReadHeader(reader, file)) return std::nullopt;
  // ReadHeader asked for RGB; one byte a pixel needs greys, and that must be set before
  // ReadSamples starts decompressing.
  if (jpeg.num_components == 1) jpeg.out_color_space = JCS_GRAYSCALE;
  JpegSamples read{.width = long(jpeg.image_width),
                   .height = long(jpeg.image_height),
                   .components = jpeg.num_components == 1 ? 1u
                                 : reader.HasInks()       ? 4u
                                                          : 3u};
  read.samples.resize(std::size_t(read.width * read.height) * read.components);
  return ReadSamples(reader, read) ? std::optional(std::move(read)) : std::nullopt;
}

std::size_t ZR_CountPlainJpegComponents(std::span<const std::uint8_t> file) {
  constexpr std::uint8_t kMarker = 0xFF, kStart = 0xD8, kBaseline = 0xC0, kProgressive = 0xC2;
  // Where a frame's header has the precision and the number of components.
  constexpr std::size_t kPrecision = 4, kComponents = 9;
  if (file.size() < 2 || file[0] != kMarker || file[1] != kStart) return 0;
  for (std::size_t at = 2; at + kComponents < file.size() && file[at] == kMarker;) {
    if (file[at + 1] >= kBaseline && file[at + 1] <= kProgressive && file[at + kPrecision] == 8) {
      const std::size_t count = file[at + kComponents];
      return count == 1 || count == 3 ? count : 0;
    }
    // The length counts its own two bytes but not the marker's: a segment at 2 with length 16
    // leads to 2 + 2 + 16 = 20.
    at += 2 + (std::size_t(file[at + 2]) << 8 | file[at + 3]);
  }
  return 0;
}

std::size_t ZR_FindJpegEnd(std::span<const std::uint8_t> data) {
  constexpr std::uint8_t kMarker = 0xFF, kFirstPlain = 0xD0, kStart = 0xD8, kEnd = 0xD9;
  std::size_t at = 2;
  while (at + 3 < data.size()) {
    const std::uint8_t kind = data[at + 1];
    // Left out are 0, which marks a plain 0xFF among the packed pixels, 0xFF as filling, and 0xD0
    // to 0xD8, which have no length behind them. Segments are jumped over whole, so the end of a
    // thumbnail inside one is not taken for the end of the file.
    const bool isMarker = data[at] == kMarker && kind != 0 && kind != kMarker && (kind < kFirstPlain || kind > kStart);
    if (isMarker && kind == kEnd) return at + 2;
    // Behind a scan's header are its packed pixels, in which no such marker can be.
    at += isMarker ? 2 + (std::size_t(data[at + 2]) << 8 | data[at + 3]) : 1;
  }
  // Also right for an end marker in the last two bytes, which the loop does not look at: at 998 of
  // 1000, 998 + 2 is the size.
  return data.size();
}

std::optional<Bytes> ZR_EncodeJpeg(const CZR_Image& image, int quality) {
  Writer writer{.row = Bytes(static_cast<std::size_t>(image.GetWidth()) * 3)};
  if (!Write(writer, image, quality)) return std::nullopt;
  return Bytes(writer.written, writer.written + writer.size);
}
