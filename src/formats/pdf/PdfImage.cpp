#include "formats/pdf/PdfImage.h"

#include "formats/pdf/PdfFilters.h"
#include "raster/codecs/ImageFormats.h"
#include "raster/codecs/JpegSamples.h"

namespace pdf {

namespace {

constexpr double kLongestSide = 1 << 20;
constexpr std::size_t kPixelBytes = 8;  // memory for a pixel while the picture is made, and for the screen
constexpr std::size_t kPixelsPerStep = 4;

bool HasRoom(double width, double height, const Budget& budget) {
  return std::min(width, height) >= 1 && std::max(width, height) <= kLongestSide &&
         width * height * kPixelBytes < double(budget.GetFreeBytes());
}

void Put(const Rgb& color, std::uint8_t* pixel) {
  for (const double channel : {color.red, color.green, color.blue}) *pixel++ = std::uint8_t(channel * 255 + 0.5);
}

// Converts rows of samples to rows of RGB.
class RowConverter {
 public:
  // `decode`: two numbers for each component, which say what its lowest and its highest sample mean; or none.
  RowConverter(const ColorSpace& space, unsigned bits, std::vector<double> decode)
      : m_space(space),
        m_bits(bits),
        m_dropped(bits > 8 ? bits - 8 : 0),
        m_most((1u << (bits - m_dropped)) - 1),
        m_isPlain(decode.size() != 2 * space.components),
        m_decode(std::move(decode)) {
    if (m_isPlain) m_decode.clear();
    for (std::size_t c = 0; c < space.components && m_isPlain; ++c)
      m_decode.insert(m_decode.end(), {0, space.kind == ColorSpace::Indexed ? double(m_most) : 1});
    for (unsigned level = 0; space.components == 1 && level <= m_most; ++level) {
      const double value = GetValue(0, level);
      Put(space.ToRgb({&value, 1}), m_palette[level].data());
    }
  }

  void Convert(std::string_view row, long width, std::uint8_t* to) const {
    const std::size_t count = m_space.components;
    if (m_space.kind == ColorSpace::Device && count == 3 && m_bits == 8 && m_isPlain) {
      std::ranges::copy(row, to);
      return;
    }
    ColorSpace::Components values;
    for (std::size_t x = 0; x < std::size_t(width); ++x, to += 3) {
      if (count == 1) {
        std::ranges::copy(m_palette[GetLevel(row, x)], to);
        continue;
      }
      for (std::size_t c = 0; c < count; ++c) values[c] = GetValue(c, GetLevel(row, x * count + c));
      Put(m_space.ToRgb(std::span(values).first(count)), to);
    }
  }

  // Takes the levels of a grey picture as samples.
  void Recolor(CZR_Image& gray) const {
    std::uint8_t* const first = gray.GetPixelAddress(0, 0);
    for (std::size_t at = 0; at < gray.GetPixels().size(); at += 3) std::ranges::copy(m_palette[first[at]], first + at);
  }

 private:
  unsigned GetLevel(std::string_view row, std::size_t index) const {
    return ZR_GetSample(row, index, m_bits) >> m_dropped;
  }

  double GetValue(std::size_t component, unsigned level) const {
    return std::lerp(m_decode[2 * component], m_decode[2 * component + 1], double(level) / m_most);
  }

  const ColorSpace& m_space;
  unsigned m_bits;               // of a sample
  unsigned m_dropped;            // the lowest bits of long samples, which are not used
  unsigned m_most;               // the highest level of a sample without these
  bool m_isPlain;                // levels have their usual meaning
  std::vector<double> m_decode;  // what the lowest and the highest level mean, for each component
  std::array<std::array<std::uint8_t, 3>, 256> m_palette{};  // the colours of all levels, if there is one component
};

struct Pixels {
  CZR_Image rgb{};  // empty: the pixels cannot be read
  Bytes jpeg{};     // a file that shows the same pixels
};

// Whether the colours are what a decoded JPEG has: RGB, or greys, which may stand for the levels of an ink. Three
// components can also be inks, or Lab.
bool FitsJpeg(const ColorSpace& space) {
  return space.components == 1 || (space.components == 3 && space.kind == ColorSpace::Device);
}

Pixels ReadJpeg(std::string file, const ColorSpace* space) {
  // A note on how the camera was held turns nothing on a page, so it is made unreadable.
  constexpr std::string_view kCameraData("Exif\0\0", 6);
  if (const std::size_t at = file.find(kCameraData); at != file.npos && at >= 4 && file.substr(at - 4, 2) == "\xFF\xE1")
    file[at] = 'X';
  Pixels pixels{.jpeg = ZR_AsBytes(file)};
  if (ZR_FindImageFormat(pixels.jpeg) != ImageFormat::Jpeg) return {};
  pixels.rgb = ZR_DecodeImage(pixels.jpeg).value_or(CZR_Image());
  if (!pixels.rgb.IsEmpty() && space && space->components == 1 && space->kind != ColorSpace::Device) {
    RowConverter(*space, 8, {}).Recolor(pixels.rgb);
    pixels.jpeg.clear();
  }
  return pixels;
}

bool IsInverting(const std::vector<double>& decode) { return decode.size() > 1 && decode[0] > decode[1]; }

// The samples of a JPEG whose inks are what the PDF says, whatever its own markers claim. Gives false when they cannot
// be read; `space` fits them then.
bool ReadSamples(std::string& file, const ColorSpace*& space, Point size, const Budget& budget) {
  const std::optional<JpegSamples> read = ZR_ReadJpegSamples(ZR_AsBytes(file));
  if (!read || !HasRoom(double(read->width), double(read->height), budget)) return false;
  if (!space || space->components != read->components) space = &GetDeviceSpace(read->components);
  if (double(read->width) != size.x || double(read->height) != size.y) return false;
  file = ZR_AsText(read->samples);
  return true;
}

// Rows that are missing stay white, unless most are.
Pixels ReadPixels(const Object& image, const ColorSpace* space, Budget& budget) {
  const double width = image["Width"].GetNumber(), height = image["Height"].GetNumber();
  if (!HasRoom(width, height, budget)) return {};
  Decoded data = DecodeStream(image, budget);
  const std::vector<double> decode = image["Decode"].GetNumbers();
  // 17 stands for any number above 16: has_single_bit refuses it below.
  auto bits = unsigned(std::clamp(image["BitsPerComponent"].GetNumber(8), 0.0, 17.0));
  if (image["ImageMask"].IsTrue()) bits = 1;
  if (data.isJpeg) {
    if (space && FitsJpeg(*space) && !IsInverting(decode)) return ReadJpeg(std::move(data.bytes), space);
    if (!ReadSamples(data.bytes, space, {width, height}, budget)) return {};
    bits = 8;
  }
  // Samples in Lab have ranges of their own, which are not read here.
  if (!space || space->kind == ColorSpace::Pattern || space->kind == ColorSpace::Lab || !std::has_single_bit(bits))
    return {};
  const std::size_t rowBytes = (std::size_t(width) * space->components * bits + 7) / 8;
  const std::size_t rows = std::min(std::size_t(height), data.bytes.size() / rowBytes);
  CZR_Image rgb;
  if (rows * 2 <= std::size_t(height) || !rgb.Create(long(width), long(height), 24)) return {};
  rgb.FillPacked(0xFFFFFF);
  const RowConverter converter(*space, bits, decode);
  for (std::size_t y = 0; y < rows; ++y) {
    if (!budget.Spend(1 + std::size_t(width) / kPixelsPerStep)) return {};
    converter.Convert(std::string_view(data.bytes).substr(y * rowBytes, rowBytes), rgb.GetWidth(),
                      rgb.GetPixelAddress(0, long(y)));
  }
  return {std::move(rgb)};
}

// A white picture for one of which only the alpha counts: its own colours need not even be readable.
Pixels MakeWhite(const Object& image, Budget& budget) {
  const double width = image["Width"].GetNumber(), height = image["Height"].GetNumber();
  CZR_Image rgb;
  if (!HasRoom(width, height, budget) || !rgb.Create(long(width), long(height), 24)) return {};
  rgb.FillPacked(0xFFFFFF);
  return {std::move(rgb)};
}

// A picture with its mask, in as many pixels as the finer of the two has.
CZR_Image WithAlpha(const CZR_Image& rgb, const CZR_Image& mask) {
  const CZR_Image& finer = mask.GetPixels().size() > rgb.GetPixels().size() ? mask : rgb;
  CZR_Image both(finer.GetWidth(), finer.GetHeight(), 32);
  both.SetHasAlpha(true);
  for (long y = 0; y < both.GetHeight(); ++y) {
    for (long x = 0; x < both.GetWidth(); ++x) {
      const auto in = [&](const CZR_Image& image) {
        return image.GetPixelAddress(x * image.GetWidth() / both.GetWidth(), y * image.GetHeight() / both.GetHeight());
      };
      *std::copy_n(in(rgb), 3, both.GetPixelAddress(x, y)) = *in(mask);
    }
  }
  return both;
}

}  // namespace

PicturePtr ReadStencil(const Object& mask, const CZR_Color& color, Budget& budget) {
  const CZR_Image covered = ReadPixels(mask, &GetDeviceSpace(1), budget).rgb;  // black paints
  if (covered.IsEmpty()) return nullptr;
  CZR_Image image(covered.GetWidth(), covered.GetHeight(), 32);
  image.SetHasAlpha(true);
  image.FillPacked(color.GetPacked());
  for (long y = 0; y < image.GetHeight(); ++y) {
    for (long x = 0; x < image.GetWidth(); ++x)
      image.GetPixelAddress(x, y)[3] = std::uint8_t(255 - *covered.GetPixelAddress(x, y));
  }
  const std::size_t count = std::size_t(image.GetWidth() * image.GetHeight());
  return budget.Hold(count * kPixelBytes / 2) && budget.Spend(count / kPixelsPerStep) ? Picture::FromImage(image)
                                                                                      : nullptr;
}

PicturePtr ReadImage(const Object& image, bool inWhite, ColorSpaces& spaces, Budget& budget, long& leftOut) {
  Pixels pixels = inWhite ? MakeWhite(image, budget) : ReadPixels(image, spaces.Parse(image["ColorSpace"]), budget);
  if (pixels.rgb.IsEmpty()) return nullptr;
  const CZR_Image mask = ReadPixels(image["SMask"], &GetDeviceSpace(1), budget).rgb;
  leftOut += mask.IsEmpty() && (image["SMask"] || image["Mask"].IsDictionary());
  if (!mask.IsEmpty()) pixels.rgb = WithAlpha(pixels.rgb, mask);
  const std::size_t count = std::size_t(pixels.rgb.GetWidth() * pixels.rgb.GetHeight());
  if (!budget.Hold(count * kPixelBytes / 2) || !budget.Spend(count / kPixelsPerStep)) return nullptr;
  const bool staysJpeg = !pixels.jpeg.empty() && !inWhite && mask.IsEmpty();
  return staysJpeg ? Picture::FromBytes(std::move(pixels.jpeg)) : Picture::FromImage(pixels.rgb);
}

}  // namespace pdf
