// Windows bitmaps: read with any of their headers, written with 24 bits a pixel or with one.
#include <algorithm>
#include <array>
#include <bit>

#include "raster/codecs/Codecs.h"

namespace {

constexpr std::size_t kFileHeader = 14, kCoreHeader = 12, kInfoHeader = 40;
constexpr double kInchesPerMetre = 39.3701;
constexpr long kMostPacked = 4096;  // pixels for each byte of a file: runs may skip many
enum Compression : std::uint32_t { Plain, Runs8, Runs4, Masks, AlphaMasks = 6 };

long RowBytes(long width, long bits) { return (width * bits + 31) / 32 * 4; }

// Where a channel lies in a pixel of 16 bits or more.
class Channel {
 public:
  explicit Channel(std::uint32_t mask = 0) : m_shift(mask ? std::countr_zero(mask) : 0), m_top(mask >> m_shift) {}
  bool IsThere() const { return m_top != 0; }
  std::uint8_t Take(std::uint32_t pixel) const {
    const std::uint64_t value = pixel >> m_shift & m_top;
    return static_cast<std::uint8_t>(m_top == 255 || m_top == 0 ? value : (value * 255 + m_top / 2) / m_top);
  }

 private:
  int m_shift;
  std::uint32_t m_top;
};

class BmpReader {
 public:
  explicit BmpReader(FileBytes file) : m_file(file) {}

  std::optional<DecodedImage> Read() {
    if (!ReadHeader()) return std::nullopt;
    const bool hasRuns = m_compression == Runs8 || m_compression == Runs4;
    if (!hasRuns && !HasAllRows()) return std::nullopt;
    if (m_bits <= 8)
      ReadPalette();
    else
      ReadMasks();
    if (!m_image.Create(m_width, m_height, m_channels[3].IsThere() ? 32 : 24)) return std::nullopt;
    m_image.SetHasAlpha(m_channels[3].IsThere());
    if (hasRuns && !ReadRuns()) return std::nullopt;
    if (!hasRuns) ReadRows();
    return DecodedImage{std::move(m_image)};
  }

 private:
  std::uint32_t Number(std::size_t at, std::size_t bytes = 4) const { return ZR_ReadLittle(m_file, at, bytes); }

  // The numbers are places in the file. The second header begins with its own size, which tells its kind.
  bool ReadHeader() {
    m_data = Number(10);
    m_header = Number(14);
    if (m_header == kCoreHeader) {
      m_width = Number(18, 2);
      m_height = Number(20, 2);
      m_bits = Number(24, 2);
    } else if (m_header >= kInfoHeader) {
      m_width = static_cast<std::int32_t>(Number(18));
      m_height = static_cast<std::int32_t>(Number(22));
      m_bits = Number(28, 2);
      m_compression = Number(30);
      m_colors = Number(46);
      ZR_SetResolution(m_image, Number(38) / kInchesPerMetre, Number(42) / kInchesPerMetre);
    }
    m_isTopDown = m_height < 0;
    m_height = std::abs(m_height);
    // Some programs leave out where the pixels begin. Their files have a palette only if they count its colours.
    if (m_data < kFileHeader + m_header)
      m_data = kFileHeader + m_header + (m_bits <= 8 ? m_colors * std::size_t{4} : 0);
    return IsKnownForm() && m_data < m_file.size() && ZR_CanHold(m_file, m_width, m_height, kMostPacked);
  }

  bool IsKnownForm() const {
    if (m_compression == Runs8 || m_compression == Runs4) return m_bits == (m_compression == Runs8 ? 8 : 4);
    if (m_compression == Masks || m_compression == AlphaMasks) return m_bits == 16 || m_bits == 24 || m_bits == 32;
    return m_compression == Plain && (m_bits == 24 || (m_bits <= 32 && std::has_single_bit(std::size_t(m_bits))));
  }

  // The last row may lack its padding.
  bool HasAllRows() const {
    const long needed = RowBytes(m_width, m_bits) * (m_height - 1) + (m_width * m_bits + 7) / 8;
    return static_cast<std::size_t>(needed) <= m_file.size() - m_data;
  }

  // Pixels are greys in a file without a palette. Numbers beyond the end of a palette are black.
  void ReadPalette() {
    const std::size_t start = kFileHeader + m_header, entry = m_header == kCoreHeader ? 3 : 4, all = 1u << m_bits;
    const std::size_t count = std::min({(m_data - start) / entry, m_colors ? m_colors : all, all});
    for (std::size_t i = 0; i < (count ? count : all); ++i) {
      const std::uint32_t color = count ? Number(start + i * entry, 3) : std::uint32_t(i * 255 / (all - 1)) * 0x10101;
      m_palette[i] = {std::uint8_t(color >> 16), std::uint8_t(color >> 8), std::uint8_t(color)};
    }
  }

  void ReadMasks() {
    constexpr std::size_t kMasks = kFileHeader + kInfoHeader;
    if (m_compression == Plain) {
      m_channels = m_bits == 16 ? std::array{Channel(0x7C00), Channel(0x3E0), Channel(0x1F), Channel()}
                                : std::array{Channel(0xFF0000), Channel(0xFF00), Channel(0xFF), Channel()};
      return;
    }
    const bool hasAlpha = m_bits != 24 && (m_compression == AlphaMasks || m_header >= kInfoHeader + 16);
    for (std::size_t i = 0; i < (hasAlpha ? 4u : 3u); ++i) m_channels[i] = Channel(Number(kMasks + 4 * i));
  }

  std::uint8_t* Row(long y) { return m_image.GetPixelAddress(0, m_isTopDown ? y : m_height - 1 - y); }

  void PutIndex(long x, long y, unsigned index) {
    if (x < m_width && y < m_height) std::ranges::copy(m_palette[index], Row(y) + 3 * x);
  }

  static unsigned IndexAt(const std::uint8_t* packed, long x, long bits) {
    return packed[x * bits / 8] >> (8 - bits - x * bits % 8) & ((1u << bits) - 1);
  }

  void ReadRows() {
    const auto bytes = static_cast<std::size_t>(m_bits / 8), channels = std::size_t(m_image.GetBytesPerPixel());
    for (long y = 0; y < m_height; ++y) {
      std::size_t at = m_data + static_cast<std::size_t>(y * RowBytes(m_width, m_bits));
      if (m_bits <= 8) {
        for (long x = 0; x < m_width; ++x) PutIndex(x, y, IndexAt(&m_file[at], x, m_bits));
        continue;
      }
      std::uint8_t* to = Row(y);
      for (long x = 0; x < m_width; ++x, at += bytes) {
        const std::uint32_t pixel = Number(at, bytes);
        for (std::size_t i = 0; i < channels; ++i) *to++ = m_channels[i].Take(pixel);
      }
    }
  }

  // Run-length encoding, in pairs of bytes: a count and the pixels to repeat, or 0 and a command. Skipped pixels have
  // the first colour of the palette.
  bool ReadRuns() {
    enum { EndOfRow, EndOfPicture, Move };
    m_image.FillPacked(ZR_RGBA(m_palette[0][0], m_palette[0][1], m_palette[0][2], 255).ToPacked());
    long x = 0, y = 0;
    for (std::size_t at = m_data; at + 2 <= m_file.size() && y < m_height;) {
      const long count = m_file[at], value = m_file[at + 1];
      at += 2;
      if (count > 0) {
        for (long i = 0; i < count; ++i) PutIndex(x++, y, IndexAt(&m_file[at - 1], i % (8 / m_bits), m_bits));
      } else if (value == EndOfRow) {
        x = 0;
        ++y;
      } else if (value == EndOfPicture) {
        return true;
      } else if (value == Move) {
        x += Number(at, 1);
        y += Number(at + 1, 1);
        at += 2;
      } else {
        const auto bytes = static_cast<std::size_t>((value * m_bits + 7) / 8);
        if (bytes > m_file.size() - at) return false;
        for (long i = 0; i < value; ++i) PutIndex(x++, y, IndexAt(&m_file[at], i, m_bits));
        at += bytes + bytes % 2;
      }
    }
    return y >= m_height || (y == m_height - 1 && x >= m_width);
  }

  FileBytes m_file;
  std::size_t m_data = 0;    // where the pixels begin
  std::size_t m_header = 0;  // the size of the second header
  std::size_t m_colors = 0;  // of the palette; 0: as many as there can be
  long m_width = 0, m_height = 0, m_bits = 0;
  std::uint32_t m_compression = Plain;
  bool m_isTopDown = false;
  std::array<std::array<std::uint8_t, 3>, 256> m_palette{};
  std::array<Channel, 4> m_channels{Channel(), Channel(), Channel(), Channel()};
  CZR_Image m_image;
};

// putRow(rgb, to) fills a row of the file, which starts as zeros.
Bytes Write(const CZR_Image& image, std::uint32_t bits, std::span<const std::uint32_t> palette, auto putRow) {
  Bytes file{'B', 'M'};
  const auto add = [&file](std::size_t value) {
    for (int i = 0; i < 4; ++i) file.push_back(static_cast<std::uint8_t>(value >> 8 * i));
  };
  const std::size_t colors = palette.size(), data = kFileHeader + kInfoHeader + 4 * colors;
  const auto width = static_cast<std::size_t>(image.GetWidth()), height = static_cast<std::size_t>(image.GetHeight());
  const auto rowBytes = static_cast<std::size_t>(RowBytes(image.GetWidth(), bits));
  const std::size_t size = data + rowBytes * height;
  // Each number has four bytes.
  const std::size_t header[] = {size,
                                0,            // always
                                data,         // where the pixels begin
                                kInfoHeader,  // the second header's own size
                                width,
                                height,
                                1 | bits << 16,  // two numbers: one plane, and the bits of a pixel
                                0,               // not compressed
                                0,               // the size of the pixels, which need not be told
                                0,               // nor the resolution, across
                                0,               // and down
                                colors,          // in the palette
                                colors};         // of which all matter
  std::ranges::for_each(header, add);
  std::ranges::for_each(palette, add);
  file.resize(size);
  Bytes rgb(width * 3);
  for (std::size_t y = 0; y < height; ++y) {
    ZR_CopyRowAsRgb(image, static_cast<long>(height - 1 - y), rgb.data());
    putRow(rgb, &file[data + y * rowBytes]);
  }
  return file;
}

}  // namespace

std::optional<DecodedImage> ZR_DecodeBmp(FileBytes file) { return BmpReader(file).Read(); }

std::optional<Bytes> ZR_EncodeBmp(const CZR_Image& image) {
  return Write(image, 24, {}, [](const Bytes& rgb, std::uint8_t* to) {
    for (std::size_t i = 0; i < rgb.size(); i += 3) std::reverse_copy(&rgb[i], &rgb[i] + 3, to + i);
  });
}

std::optional<Bytes> ZR_EncodeMonoBmp(const CZR_Image& image) {
  constexpr std::uint32_t kBlackAndWhite[] = {0, 0xFFFFFFFF};
  constexpr int kBrightestBlack = 179;
  return Write(image, 1, kBlackAndWhite, [](const Bytes& rgb, std::uint8_t* to) {
    for (std::size_t x = 0; x < rgb.size() / 3; ++x)
      if (std::max({rgb[3 * x], rgb[3 * x + 1], rgb[3 * x + 2]}) > kBrightestBlack) to[x / 8] |= 0x80 >> x % 8;
  });
}
