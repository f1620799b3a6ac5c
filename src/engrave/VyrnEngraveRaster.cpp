#include "engrave/VyrnEngraveRaster.h"

#include <cmath>
#include <cstring>

#include "engrave/Clusters.h"
#include "geometry/Boxes.h"
#include "geometry/PageUnits.h"
#include "raster/filters/Dither.h"

using Pass = CZR_VyrnEngraveRasterPass;

namespace {

constexpr long kBandPixels = 1 << 22;  // larger bands are slower: the system hands out their memory anew each time
constexpr long kHighestBand = 16384;

long GetBandHeight(const CZR_Rect& area) { return std::clamp(kBandPixels / area.Width(), 1L, kHighestBand); }

CZR_Rect Rounded(const CZR_DoubleRect& box) {
  return {std::lround(box.left), std::lround(box.top), std::lround(box.right), std::lround(box.bottom)};
}

CZR_DoubleRect Around(std::span<const CZR_DoubleRect> boxes) {
  CZR_DoubleRect all = boxes.front();
  for (const CZR_DoubleRect& box : boxes) all.Include(box);
  return all;
}

// Around a raised stamp all is burnt away, up to the line that cuts the piece out and a shoulder's width beyond. None:
// some of the boxes lie in no such piece.
std::optional<std::vector<CZR_DoubleRect>> GrowToPieces(std::vector<CZR_DoubleRect> boxes, const EngraveJob& job) {
  const double shoulder = job.preset.pitch / 25.4 * kUnitsPerInch;
  for (CZR_DoubleRect& box : boxes) {
    const CZR_DoubleRect ink = box;
    bool isInPiece = false;
    for (const CZR_DoubleRect& piece : job.pieces) {
      if (!piece.Contains(ink)) continue;
      box.Include({piece.left - shoulder, piece.top - shoulder, piece.right + shoulder, piece.bottom + shoulder});
      isInPiece = true;
    }
    if (!isInPiece) return std::nullopt;
    box = ZR_CommonBox(box, job.reach);
  }
  return boxes;
}

Dither GetDither(const CZR_VyrnEngravePreset& preset) {
  constexpr DitherMethod kDiffusions[] = {DitherMethod::Floyd, DitherMethod::Stucki, DitherMethod::Jarvis};
  const DitherMethod method =
      preset.halftone == Halftone::Ordered ? DitherMethod::Ordered : kDiffusions[preset.errorDiffusionType];
  return {method, DitherPattern(preset.ditherPattern), preset.ditherMatrix};
}

// The eight greys of each byte of bits.
constexpr auto kUnpacked = [] {
  std::array<std::array<std::uint8_t, 8>, 256> table{};
  for (unsigned bits = 0; bits < 256; ++bits) {
    for (unsigned i = 0; i < 8; ++i) table[bits][i] = bits & 0x80 >> i ? 0 : 255;
  }
  return table;
}();

}  // namespace

void ZR_PackDarkBits(std::span<const std::uint8_t> greys, std::uint8_t* bits) {
  static_assert(std::endian::native == std::endian::little);
  for (std::size_t x = 0; x < greys.size(); x += 8) {
    std::uint64_t eight = ~0ull;
    if (greys.size() - x >= 8)
      std::memcpy(&eight, &greys[x], 8);
    else
      std::memcpy(&eight, &greys[x], greys.size() - x);
    *bits++ = std::uint8_t((~eight >> 7 & 0x0101010101010101) * 0x8040201008040201 >> 56);  // gathers the top bits
  }
}

Pass::CZR_VyrnEngraveRasterPass(const EngraveJob& job, PenPicture picture)
    : m_job(job), m_picture(std::move(picture)), m_toPixels(job.toField) {
  m_toPixels.Scale(double(job.dpi.x), double(job.dpi.y));
  FindAreas();
}

// The boxes' pixels. A refined box is divided where nothing is engraved for the preset's distance.
std::vector<CZR_DoubleRect> Pass::ListAreas(const std::vector<CZR_DoubleRect>& boxes, const CZR_DoubleRect& field,
                                            bool isRefined) const {
  const double distance = std::trunc(m_job.preset.clusterDist * kUnitsPerInch);
  std::vector<CZR_DoubleRect> areas;
  for (const CZR_DoubleRect& box : boxes) {
    for (const CZR_DoubleRect& part : isRefined ? ZR_RefineCluster(m_picture, box, distance) : std::vector{box}) {
      const CZR_Rect area = Rounded(ZR_CommonBox(ZR_MapBox(m_toPixels, part), field));
      if (area.Width() > 0 && area.Height() > 0) areas.push_back(area);
    }
  }
  return areas;
}

// Finds the rectangles that are sent: of a raised stamp one around each piece, with `clusterCheck` one around each
// group of objects that touch, else one around all. Without a border, groups are divided further, where they have gaps.
void Pass::FindAreas() {
  const CZR_VyrnEngravePreset& preset = m_job.preset;
  std::vector<CZR_DoubleRect> boxes = m_picture.ListOwnBoxes();
  if (boxes.empty()) return;
  const bool isRaised = preset.markMode == MarkMode::Stamp && preset.invert;
  const std::optional pieces = isRaised ? GrowToPieces(boxes, m_job) : std::nullopt;
  // Only an inverted picture has a border. In the mode of greys it counts as inverted while `invert` is off.
  const bool hasBorder = preset.borderCheck && preset.invert != (preset.markMode == MarkMode::Grey);
  const Point margins = Point{preset.borderHorizontalMargin, preset.borderVerticalMargin} * kUnitsPerInch;
  const Point border = hasBorder ? margins : Point();
  if (pieces) {
    boxes = *pieces;  // with their shoulders in place of a border
  } else {
    for (CZR_DoubleRect& box : boxes) {
      box = ZR_CommonBox({box.left - border.x, box.top - border.y, box.right + border.x, box.bottom + border.y},
                         m_job.reach);
    }
  }
  if (preset.clusterCheck || pieces)
    ZR_MergeOverlapping(boxes);
  else
    boxes = {Around(boxes)};

  const CZR_DoubleRect field{0, 0, std::trunc(m_job.field.x * double(m_job.dpi.x)),
                             std::trunc(m_job.field.y * double(m_job.dpi.y))};
  const bool isRefined = preset.clusterCheck && !hasBorder && !pieces;
  std::vector<CZR_DoubleRect> areas = ListAreas(boxes, field, isRefined);
  if (areas.empty()) return;
  ZR_MergeOverlapping(areas);
  std::ranges::transform(areas, std::back_inserter(m_areas), Rounded);
  // Dots are made for the whole raster, not for each area: so they are the same however the areas are divided.
  m_whole = Rounded(ZR_CommonBox(ZR_MapBox(m_toPixels, Around(boxes)), field));
}

bool Pass::Render(CZR_VyrnProgress* progress) {
  const CZR_VyrnEngravePreset& preset = m_job.preset;
  if (preset.markMode == MarkMode::Grey || m_areas.empty()) return true;
  const Dither dither = GetDither(preset);
  const long cell = ZR_GetDitherTable(dither.pattern, dither.size).size;  // patterns begin at the field's corner
  m_whole.left -= m_whole.left % cell;
  m_whole.top -= m_whole.top % cell;
  const long width = m_whole.Width(), height = GetBandHeight(m_whole);
  m_rowBytes = (width + 7) / 8;
  m_bits.resize(std::size_t(m_rowBytes * m_whole.Height()));

  Ditherer ditherer(dither, ZR_LevelTable(2), width);
  const std::uint8_t flip = preset.invert && preset.markMode != MarkMode::Stamp ? 255 : 0;
  Bytes row(static_cast<std::size_t>(width));
  Bytes band;
  for (long y = m_whole.top; y < m_whole.bottom; ++y) {
    if (progress && progress->IsCancelled()) return false;
    const long inBand = (y - m_whole.top) % height;
    if (inBand == 0) {
      if (progress) progress->SetProgress(y - m_whole.top, m_whole.Height());
      band = m_picture.Draw(m_toPixels, {m_whole.left, y, m_whole.right, std::min(y + height, m_whole.bottom)}, false);
    }
    const std::uint8_t* const greys = &band[std::size_t(inBand * width)];
    std::uint8_t* const dots = row.data();
    std::copy_n(greys, width, dots);
    if (preset.markMode != MarkMode::Stamp)
      ditherer.DitherRow(dots);  // a stamp would get pins from the tint of a scan's paper
    // White stays white, whatever error its neighbours hand on.
    for (long x = 0; x < width; ++x) dots[x] = (dots[x] | (greys[x] == 255 ? 255 : 0)) ^ flip;
    ZR_PackDarkBits(row, &m_bits[std::size_t((y - m_whole.top) * m_rowBytes)]);
  }
  return true;
}

void Pass::DrawBandAround(long x, long y) {
  const CZR_Rect& area = *std::ranges::find_if(m_areas, [&](const CZR_Rect& each) {
    return x >= each.left && x < each.right && y >= each.top && y < each.bottom;
  });
  const long height = GetBandHeight(area), top = y - (y - area.top) % height;
  m_band = {area.left, top, area.right, std::min(top + height, area.bottom)};
  m_greys = m_picture.Draw(m_toPixels, m_band, false);
}

void Pass::ReadRow(long y, long left, std::span<std::uint8_t> grey) {
  const long width = std::ssize(grey);
  if (m_job.preset.markMode == MarkMode::Grey) {
    if (y < m_band.top || y >= m_band.bottom || left < m_band.left || left >= m_band.right) DrawBandAround(left, y);
    std::copy_n(&m_greys[std::size_t((y - m_band.top) * m_band.Width() + left - m_band.left)], width, grey.data());
    return;
  }
  // A byte has eight pixels. The wanted part of the row may begin and end within one.
  const std::uint8_t* const bits = &m_bits[std::size_t((y - m_whole.top) * m_rowBytes)];
  for (long x = 0; x < width;) {
    const long column = left + x - m_whole.left, count = std::min(8 - column % 8, width - x);
    const std::uint8_t* const eight = kUnpacked[bits[column / 8]].data();
    if (count == 8)
      std::memcpy(&grey[std::size_t(x)], eight, 8);
    else
      std::memcpy(&grey[std::size_t(x)], eight + column % 8, std::size_t(count));
    x += count;
  }
}

std::vector<Pass> ZR_BuildEngraveRaster(const EngraveJob& job) {
  const PenPicture::Pieces pieces = PenPicture::Group(job);
  std::vector<Pass> passes;
  for (std::size_t pen = 0; pen < job.preset.pens.size(); ++pen) {
    Pass pass(job, {pieces, pen, job.preset});
    if (!pass.GetAreas().empty()) passes.push_back(std::move(pass));
  }
  return passes;
}
