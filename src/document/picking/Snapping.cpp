// Finds the lines to which the sides of a box snap.
#include <cmath>
#include <numeric>

#include "document/picking/VyrnSnapGuides.h"
#include "geometry/PageUnits.h"

namespace {

// Replaces the tolerance of the settings when only sides that already lie on a line should count.
// It leaves room for rounding errors.
constexpr double kExact = 0.01;  // units

using Line = CZR_VyrnSnapResult::Line;

// Both sides of a box across one axis, and the members of the result that get what they snap to.
struct Span {
  double low, high;
  bool snapsLow, snapsHigh;
  // These refer into the result that SnapRect fills, so a Span must not outlive it.
  std::optional<Line>&lowLine, &centerLine, &highLine;

  // The lower side is tried first, the other one only when that finds nothing.
  template <class Find>
  bool Snap(Find find) {
    if (snapsLow) lowLine = find(low);
    if (lowLine) return true;
    if (snapsHigh) highLine = find(high);
    return highLine.has_value();
  }
};

std::optional<Line> FindGridLine(double at, double tolerance) {
  const double step = ZR_SnapSettings().gridSpacing * kUnitsPerInch;
  // Written this way, the test also turns away a step that is not a number, besides zero, which
  // would be divided by.
  if (!(step > 0) || !std::isfinite(at)) return {};
  // With a step of 10 and a tolerance of 3, 47 snaps to 50, while 44 rounds to 40, is 4 away and
  // finds nothing.
  const double line = std::round(at / step) * step;
  return std::abs(line - at) <= tolerance ? std::optional(Line{line}) : std::nullopt;
}

// Guides are tried in their stored order, and the first one within reach of a side ends the
// search.
void SnapToGuides(Span& span, const CZR_VyrnSnapGuides::Guides& guides, double Point::*axis, double tolerance) {
  for (const auto& guide : guides) {
    const double line = guide->at.*axis * kUnitsPerInch;
    const auto find = [&](double at) {
      return std::abs(line - at) <= tolerance ? std::optional(Line{line}) : std::nullopt;
    };
    if (span.Snap(find)) return;
  }
}

// Unlike Span::Snap, this looks up both sides and the centre independently, so one axis can get up
// to three lines.
void SnapToEdges(Span& span, const CZR_VyrnSnapGuides::Edges& edges, double tolerance) {
  const auto find = [&](double at) -> std::optional<Line> {
    const auto* edge = CZR_VyrnSnapGuides::FindNearestEdge(edges, at, tolerance);
    return edge ? std::optional(Line{edge->position, edge->from, edge->to}) : std::nullopt;
  };
  if (span.snapsLow) span.lowLine = find(span.low);
  if (span.snapsHigh) span.highLine = find(span.high);
  // When only one side may snap, the centre line stays empty.
  if (ZR_SnapSettings().centers && span.snapsLow && span.snapsHigh)
    span.centerLine = find(std::midpoint(span.low, span.high));
}

}  // namespace

// Grid, guides and edges are tried in this order, and a hit on either axis ends the search: if x
// meets the grid, y is not tried against guides or edges. The edge lists must have been filled by
// BuildFromPage before, or only grid and guides can be found.
CZR_VyrnSnapResult CZR_VyrnSnapGuides::SnapRect(const CZR_DoubleRect& rect, SnapSides sides, SnapReach reach) const {
  const SnapSettings& settings = ZR_SnapSettings();
  const double tolerance = reach == SnapReach::Exact ? kExact : settings.tolerance;
  CZR_VyrnSnapResult found;
  Span x{.low = rect.left,
         .high = rect.right,
         .snapsLow = HasAny(sides, SnapSides::Left),
         .snapsHigh = HasAny(sides, SnapSides::Right),
         .lowLine = found.left,
         .centerLine = found.centerX,
         .highLine = found.right};
  Span y{.low = rect.top,
         .high = rect.bottom,
         .snapsLow = HasAny(sides, SnapSides::Top),
         .snapsHigh = HasAny(sides, SnapSides::Bottom),
         .lowLine = found.top,
         .centerLine = found.centerY,
         .highLine = found.bottom};
  if (settings.grid) {
    const auto find = [tolerance](double at) { return FindGridLine(at, tolerance); };
    x.Snap(find);
    y.Snap(find);
    if (found.GetCount() > 0) return found;
  }
  if (settings.guides) {
    SnapToGuides(x, GetGuides(CZR_VyrnGuideline::Vertical), &Point::x, tolerance);
    SnapToGuides(y, GetGuides(CZR_VyrnGuideline::Horizontal), &Point::y, tolerance);
    if (found.GetCount() > 0) return found;
  }
  SnapToEdges(x, m_vertical, tolerance);
  SnapToEdges(y, m_horizontal, tolerance);
  return found;
}
