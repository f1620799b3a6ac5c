// The tiles of a pattern. Mirroring and shifting repeat after two of them: cairo repeats one block of 2 x 2.
#include <cairo.h>

#include "draw/DrawContext.h"
#include "generators/VyrnPatternFill.h"
#include "geometry/Lines.h"
#include "geometry/Matrix.h"
#include "geometry/PageUnits.h"

namespace {

constexpr double kLargeTile = 128;             // pixels a side
constexpr double kLargestInBlock = 2048;       // pixels a side
constexpr double kPrintedPixels = 300.0 / 72;  // in a point of a page

double Wrapped(double value, double period) { return value - std::floor(value / period) * period; }
// The value, less as many tiles as make it 0 or below.
double NotAboveZero(double value, double tile) { return value > 0 ? value - std::ceil(value / tile) * tile : value; }

class Tiles {
 public:
  Tiles(const Picture& picture, const PatternLayout& layout)
      : size{std::max(layout.size.x * kUnitsPerInch, 1.0), std::max(layout.size.y * kUnitsPerInch, 1.0)},
        m_picture(picture),
        m_layout(layout) {
    const auto shift = [&](double tile) { return NotAboveZero(layout.offset * kUnitsPerInch - tile, tile); };
    if (layout.offsetKind == PatternOffset::Rows) m_shift.x = Wrapped(shift(size.x), 2 * size.x);
    if (layout.offsetKind == PatternOffset::Columns) m_shift.y = Wrapped(shift(size.y), 2 * size.y);
  }

  // The matrix from the grid, whose first tile lies at its origin, to the shape. A turned grid begins whole tiles
  // further out.
  CZR_Matrix GetGridMatrix(Point corner) const {
    const double rotation = Wrapped(m_layout.rotation, 360), skew = Wrapped(m_layout.skew, 360);
    const auto start = [&](double Point::*axis) {
      const double tile = size.*axis, origin = NotAboveZero(Wrapped(m_layout.origin.*axis * kUnitsPerInch, tile), tile);
      const double further = rotation != 0 || skew != 0 ? std::floor((ZR_Length(corner) - corner.*axis) / tile) + 1 : 0;
      return NotAboveZero(origin + m_layout.pan.*axis * kUnitsPerInch, tile) - further * tile;
    };
    CZR_Matrix matrix = CZR_Matrix::Translation(start(&Point::x) - corner.x / 2, start(&Point::y) - corner.y / 2);
    matrix.Concat(CZR_Matrix::Affine(1, 0, skew * std::numbers::pi / 180, 1, 0, 0));
    matrix.Rotate(-rotation);
    matrix.Translate(corner.x / 2, corner.y / 2);
    return matrix;
  }

  // Paints the tiles on an empty surface. Their edges are hard and replace what is there, or seams would show.
  void Paint(CZR_DrawContext& context, const CZR_DoubleRect& area, bool fullResolution) const {
    cairo_set_antialias(context.GetCairo(), CAIRO_ANTIALIAS_NONE);
    cairo_set_operator(context.GetCairo(), CAIRO_OPERATOR_SOURCE);
    const Point pixel{size.x / double(m_picture.GetWidth()), size.y / double(m_picture.GetHeight())};
    // Rows and columns are shifted by up to two tiles, so they begin two tiles before the area.
    for (double row = std::floor(area.top / size.y) - 2; row * size.y < area.bottom; ++row) {
      for (double column = std::floor(area.left / size.x) - 2; column * size.x < area.right; ++column) {
        const bool isOddRow = Wrapped(row, 2) != 0, isOddColumn = Wrapped(column, 2) != 0;
        const Point at{column * size.x + (isOddRow ? m_shift.x : 0), row * size.y + (isOddColumn ? m_shift.y : 0)};
        if (!area.Overlaps({at.x, at.y, at.x + size.x, at.y + size.y})) continue;
        const bool flipsX = m_layout.mirrorH && isOddColumn, flipsY = m_layout.mirrorV && isOddRow;
        m_picture.Paint(context,
                        CZR_Matrix::Affine(flipsX ? -pixel.x : pixel.x, 0, 0, flipsY ? -pixel.y : pixel.y,
                                           at.x + (flipsX ? size.x : 0), at.y + (flipsY ? size.y : 0)),
                        {.fullResolution = fullResolution});
      }
    }
  }

  // The block is laid down near the area: cairo counts its pixels in 16 bits.
  void Repeat(CZR_DrawContext& context, const CZR_DoubleRect& area, Point pixels, const PicturePaint& how) const {
    const Point side{std::clamp(std::ceil(pixels.x), 1.0, kLargestInBlock),
                     std::clamp(std::ceil(pixels.y), 1.0, kLargestInBlock)};
    CZR_DrawContext block;  // of two by two tiles, after which shifted and mirrored ones repeat
    if (!block.CreateSurface(2 * long(side.x), 2 * long(side.y), SurfaceKind::Argb)) return;
    block.Scale(side.x / size.x, side.y / size.y);
    Paint(block, {0, 0, 2 * size.x, 2 * size.y}, how.fullResolution);
    const Point center = area.Center();
    context.Translate(center.x - Wrapped(center.x, 2 * size.x), center.y - Wrapped(center.y, 2 * size.y));
    context.Scale(size.x / side.x, size.y / side.y);
    cairo_t* const cairo = context.GetCairo();
    cairo_set_source_surface(cairo, cairo_get_target(block.GetCairo()), 0, 0);
    cairo_pattern_set_extend(cairo_get_source(cairo), CAIRO_EXTEND_REPEAT);
    cairo_pattern_set_filter(cairo_get_source(cairo), CAIRO_FILTER_BILINEAR);
    cairo_paint_with_alpha(cairo, how.opacity);
  }

  const Point size;

 private:
  const Picture& m_picture;
  const PatternLayout& m_layout;
  Point m_shift{};  // of odd rows; of odd columns
};

}  // namespace

void CZR_VyrnPatternFill::Render(CZR_DrawContext& context, Point corner, const PicturePaint& how) const {
  constexpr double kMostPainted = 10000;                                   // tiles
  const bool isKnownKind = m_layout.offsetKind <= PatternOffset::Columns;  // files may have any number
  if (!isKnownKind || !std::isfinite(corner.x + corner.y)) return;
  const Tiles tiles(*m_picture, m_layout);
  cairo_t* const cairo = context.GetCairo();
  context.Save();
  context.Transform(tiles.GetGridMatrix(corner));
  CZR_DoubleRect area;
  cairo_clip_extents(cairo, &area.left, &area.top, &area.right, &area.bottom);
  const bool isPage = cairo_surface_get_type(cairo_get_target(cairo)) == CAIRO_SURFACE_TYPE_PDF;
  const auto pixelsOf = [&](Point side) {
    cairo_user_to_device_distance(cairo, &side.x, &side.y);
    return ZR_Length(side) * (isPage ? kPrintedPixels : context.GetDeviceScale());
  };
  const Point pixels{pixelsOf({tiles.size.x, 0}), pixelsOf({0, tiles.size.y})};
  // As many as Paint draws: those in the area, and some around it that may reach into it.
  const double count = (area.Width() / tiles.size.x + 3) * (area.Height() / tiles.size.y + 3);
  // Large tiles are few, and are painted one by one. Cairo repeats a block of small ones, and on a page also of large
  // ones: the file then has the block once, and whoever shows it repeats it.
  if (!isPage && std::max(pixels.x, pixels.y) > kLargeTile && count < kMostPainted) {
    context.PushGroup();
    cairo_reset_clip(cairo);  // the shape's soft edge counts once, when the group is painted
    tiles.Paint(context, area, how.fullResolution);
    cairo_pop_group_to_source(cairo);
    cairo_paint_with_alpha(cairo, how.opacity);
  } else if (std::isfinite(count + pixels.x + pixels.y)) {
    tiles.Repeat(context, area, pixels, how);
  }
  context.Restore();
}
