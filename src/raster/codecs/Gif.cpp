// GIF files. Frames without a delay build one picture together; of an animation, what is seen first counts.
#include <algorithm>
#include <array>

#include "raster/codecs/Codecs.h"

namespace {

constexpr long kMostPacked = 4096;  // pixels that come out of a byte
using Palette = std::array<ZR_RGBA, 256>;
enum Disposal : unsigned { Clear = 2, Restore = 3 };

// Unpacks LZW: each code stands for a piece of what was unpacked before. False: the data is damaged, or ends too early.
bool Unpack(FileBytes data, unsigned rootBits, Bytes& indices) {
  struct Piece {
    std::size_t start, length;
  };
  constexpr std::size_t kMostCodes = 4096;
  if (rootBits < 1 || rootBits > 11) return false;
  const std::size_t clear = 1u << rootBits, end = clear + 1, firstPiece = end + 1;
  std::vector<Piece> pieces;
  std::optional<Piece> last;
  unsigned bits = rootBits + 1;
  for (std::size_t bit = 0, done = 0; done < indices.size();) {
    if (bit + bits > data.size() * 8) return false;
    const std::size_t code = ZR_ReadLittle(data, bit / 8, 3) >> bit % 8 & ((1u << bits) - 1);
    bit += bits;
    if (code == clear) {
      pieces.clear();
      last.reset();
      bits = rootBits + 1;
      continue;
    }
    // Each code adds a piece: the last one, and the first pixel of this one.
    if (last && firstPiece + pieces.size() < kMostCodes) pieces.push_back({last->start, last->length + 1});
    if (code == end || code >= firstPiece + pieces.size()) return false;
    last = {done, 1};
    if (code < clear) {
      indices[done] = static_cast<std::uint8_t>(code);
    } else {  // byte by byte: the newest piece may reach into its own copy
      const Piece& piece = pieces[code - firstPiece];
      last->length = std::min(piece.length, indices.size() - done);
      for (std::size_t i = 0; i < last->length; ++i) indices[done + i] = indices[piece.start + i];
    }
    done += last->length;
    if (firstPiece + pieces.size() >= 1u << bits && bits < 12) ++bits;
  }
  return true;
}

std::vector<long> OrderOfRows(long height, bool isInterlaced) {
  std::vector<long> rows;
  const auto add = [&](long first, long step) {
    for (long y = first; y < height; y += step) rows.push_back(y);
  };
  add(0, isInterlaced ? 8 : 1);
  for (long step = 8; isInterlaced && step > 1; step /= 2) add(step / 2, step);
  return rows;
}

class GifReader {
 public:
  explicit GifReader(FileBytes file) : m_file(file) {}

  std::optional<DecodedImage> Read() {
    m_width = Take(2);
    m_height = Take(2);
    const unsigned flags = Take(1);
    m_background = Take(2) & 255;
    m_global = TakePalette(flags);
    if (!ZR_CanHold(m_file, m_width, m_height, kMostPacked)) return std::nullopt;
    for (unsigned record = Take(1); record != ';'; record = Take(1)) {
      if (record == '!') {
        ReadExtension();
      } else if (record != ',' || !ReadFrame()) {
        return std::nullopt;
      } else if (std::exchange(m_delay, 0) > 0) {
        break;  // the rest of an animation does not count
      }
    }
    m_screen.SetHasAlpha(true);
    return DecodedImage{std::move(m_screen)};
  }

 private:
  // Beyond the end come zeros, which end every loop and are no record.
  unsigned Take(std::size_t bytes) { return ZR_ReadLittle(m_file, std::exchange(m_at, m_at + bytes), bytes); }

  Bytes TakeBlocks() {
    Bytes data;
    while (const std::size_t length = Take(1)) {
      const FileBytes block = m_file.subspan(m_at, std::min(length, m_file.size() - m_at));
      data.insert(data.end(), block.begin(), block.end());
      m_at += length;
    }
    return data;
  }

  // A palette that ends too early is black from there on.
  std::optional<Palette> TakePalette(unsigned flags) {
    constexpr unsigned kHasPalette = 0x80, kSize = 7;  // 0 to 7 stand for 2 to 256 colours
    if (!(flags & kHasPalette)) return std::nullopt;
    Palette palette{};
    for (unsigned i = 0; i < 2u << (flags & kSize); ++i) palette[i] = ZR_RGBA(Take(3));
    return palette;
  }

  void ReadExtension() {
    constexpr unsigned kGraphicControl = 0xF9;
    const unsigned label = Take(1);
    const Bytes data = TakeBlocks();
    if (label != kGraphicControl || data.size() < 4) return;
    m_transparent = data[0] & 1 ? data[3] : -1;
    m_disposal = data[0] >> 2 & 7;
    m_delay = data[1] | data[2] << 8;
  }

  bool ReadFrame() {
    constexpr unsigned kInterlaced = 0x40;
    const long left = Take(2), top = Take(2), width = Take(2), height = Take(2);
    const unsigned flags = Take(1);
    std::optional<Palette> palette = TakePalette(flags);
    if (!palette) palette = m_global;
    const unsigned rootBits = Take(1);
    const Bytes data = TakeBlocks();
    if (!palette || left + width > m_width || top + height > m_height) return false;
    if (width * height > static_cast<long>(data.size()) * kMostPacked) return false;
    Bytes indices(static_cast<std::size_t>(width * height));
    if (!Unpack(data, rootBits, indices)) return false;
    for (int i = 0; i < 256; ++i) (*palette)[i].alpha = i == m_transparent ? 0 : 255;
    const bool isFirst = m_screen.IsEmpty();
    if (isFirst && !MakeScreen(*palette)) return false;
    for (const auto& [pixel, color] : std::exchange(m_disposed, {})) *pixel = color;
    if (!indices.empty())
      Paint({left, top, left + width, top + height}, indices, *palette, flags & kInterlaced, isFirst);
    m_transparent = -1;
    m_disposal = 0;
    return true;
  }

  ZR_RGBA* PixelAt(long x, long y) { return reinterpret_cast<ZR_RGBA*>(m_screen.GetPixelAddress(x, y)); }

  bool MakeScreen(const Palette& first) {
    if (!m_screen.Create(m_width, m_height, 32)) return false;
    ZR_RGBA color = m_global.value_or(first)[m_background];
    color.alpha = first[m_background].alpha;
    std::fill_n(PixelAt(0, 0), m_width * m_height, color);
    return true;
  }

  // Frames show the earlier ones where they are transparent. The first one has none below it, only the screen's
  // background colour, which must not show there: it puts its transparent pixels in place of that.
  void Paint(const CZR_Rect& area, const Bytes& indices, const Palette& palette, bool isInterlaced, bool isFirst) {
    auto index = indices.begin();
    for (const long y : OrderOfRows(area.Height(), isInterlaced)) {
      for (ZR_RGBA& pixel : std::span(PixelAt(area.left, area.top + y), std::size_t(area.Width()))) {
        if (m_disposal == Clear || m_disposal == Restore)
          m_disposed.emplace_back(&pixel, m_disposal == Restore ? pixel : ZR_RGBA(255, 255, 255, 0));
        if (const ZR_RGBA& color = palette[*index++]; color.alpha != 0 || isFirst) pixel = color;
      }
    }
  }

  FileBytes m_file;
  std::size_t m_at = 6;  // behind the signature
  long m_width = 0, m_height = 0;
  unsigned m_background = 0;
  std::optional<Palette> m_global;
  int m_transparent = -1;  // this and the next two are for the next frame
  unsigned m_disposal = 0, m_delay = 0;
  std::vector<std::pair<ZR_RGBA*, ZR_RGBA>> m_disposed;  // what the last frame leaves behind when another one comes
  CZR_Image m_screen;
};

}  // namespace

std::optional<DecodedImage> ZR_DecodeGif(FileBytes file) { return GifReader(file).Read(); }
