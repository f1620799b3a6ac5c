#include "canvas/TransformTracking.h"

#include <cmath>
#include <numbers>

#include "geometry/Boxes.h"
#include "geometry/PageUnits.h"
#include "ui/View.h"

namespace {

constexpr double kSmallest = 0.005;     // inches, of a side that is scaled
constexpr double kMeasurable = 0.0001;  // shorter sides are not stretched

constexpr SnapSides kAcross = SnapSides::Left | SnapSides::Right, kDown = SnapSides::Top | SnapSides::Bottom;

using GuideLine = std::optional<CZR_VyrnSnapResult::Line>;

// How far a span must move to lie on a snap line: the one found for its low side, else for its high side, else for its
// middle.
double ToLine(double low, double high, const GuideLine& lowLine, const GuideLine& highLine, const GuideLine& center) {
  if (lowLine) return lowLine->position / kUnitsPerInch - low;
  if (highLine) return highLine->position / kUnitsPerInch - high;
  return center ? center->position / kUnitsPerInch - (low + high) / 2 : 0;
}

// The selection's box along x or along y, while a drag resizes it.
struct Extent {
  double low, high;
  bool movesLow;     // else the high side moves
  bool aboutCenter;  // both sides move
  double Length() const { return high - low; }

  void Resize(double length) {
    const double growth = length - Length();
    if (aboutCenter) {
      low -= growth / 2;
      high += growth / 2;
    } else if (movesLow) {
      low -= growth;
    } else {
      high += growth;
    }
  }

  // The length that it gets when its moving side goes outward.
  double LengthAfter(double outward) const { return Length() + outward * (aboutCenter ? 2 : 1); }

  double LengthAfterDrag(double travel) const {
    if (Length() <= kMeasurable) return Length();  // a line stays a line
    return std::max(LengthAfter(movesLow ? -travel : travel), kSmallest);
  }

  // False: there is no line near the moving side, or nothing would be left between that line and the other side.
  bool SnapTo(const GuideLine& lowLine, const GuideLine& highLine) {
    const GuideLine& line = movesLow ? lowLine : highLine;
    if (!line) return false;
    const double position = line->position / kUnitsPerInch;
    const double length = LengthAfter(movesLow ? low - position : position - high);
    if (length < kSmallest) return false;
    Resize(length);
    return true;
  }
};

// Moves the dragged sides onto the snap lines. With a ratio (height to width), the first side that has a line sets the
// other length, too.
void SnapSidesToLines(Extent& x, Extent& y, const CZR_VyrnSnapResult& found, std::optional<double> ratio) {
  const bool hasSnappedX = x.SnapTo(found.left, found.right);
  if (hasSnappedX && ratio) {
    y.Resize(x.Length() * *ratio);
    return;
  }
  const bool hasSnappedY = y.SnapTo(found.top, found.bottom);
  if (hasSnappedY && ratio) x.Resize(y.Length() / *ratio);
}

double ScaleOf(double now, double before) { return before > kMeasurable ? now / before : 1; }

}  // namespace

Point ZR_AlongNearestDirection(Point travel) {
  constexpr double kDiagonal = std::numbers::sqrt2 / 2;
  constexpr Point kDirections[] = {{1, 0},  {kDiagonal, kDiagonal},   {0, 1},  {-kDiagonal, kDiagonal},
                                   {-1, 0}, {-kDiagonal, -kDiagonal}, {0, -1}, {kDiagonal, -kDiagonal}};
  const long eighths = std::lround(std::atan2(travel.y, travel.x) * 4 / std::numbers::pi);
  return kDirections[eighths & 7] * std::hypot(travel.x, travel.y);
}

// The matrix that maps the box at the press onto the new one.
TrackedStep TransformTracking::Finish(const CZR_DoubleRect& box, SnapSides sides) const {
  const double sx = ScaleOf(box.Width(), m_box.Width()), sy = ScaleOf(box.Height(), m_box.Height());
  TrackedStep step{.change = CZR_Matrix::Affine(sx, 0, 0, sy, (box.left - m_box.left * sx) * kUnitsPerInch,
                                                (box.top - m_box.top * sy) * kUnitsPerInch),
                   .box = box};
  if (m_options.snaps) step.lines = m_guides.SnapRect(ZR_ScaledBox(box, kUnitsPerInch), sides, SnapReach::Exact);
  return step;
}

TrackedStep TransformTracking::TrackMove(MoveAxes axes, Point travel, unsigned modifiers) const {
  if (axes == MoveAxes::Both && modifiers & kShift) travel = ZR_AlongNearestDirection(travel);
  if (axes == MoveAxes::Horizontal) travel.y = 0;
  if (axes == MoveAxes::Vertical) travel.x = 0;
  // With Shift the selection moves in one of eight directions, and snapping must not take it off that.
  const bool isFree = !(modifiers & kShift);
  SnapSides sides = SnapSides::None;
  if (axes != MoveAxes::Vertical && (isFree || travel.y == 0)) sides |= kAcross;
  if (axes != MoveAxes::Horizontal && (isFree || travel.x == 0)) sides |= kDown;
  CZR_DoubleRect box = ZR_MovedBox(m_box, travel);
  if (m_options.snaps) {
    const CZR_VyrnSnapResult found = m_guides.SnapRect(ZR_ScaledBox(box, kUnitsPerInch), sides);
    box = ZR_MovedBox(box, {ToLine(box.left, box.right, found.left, found.right, found.centerX),
                            ToLine(box.top, box.bottom, found.top, found.bottom, found.centerY)});
  }
  if (const auto& area = m_options.keepOn) {
    const double x = std::clamp(box.left, area->left - box.Width(), area->right);
    const double y = std::clamp(box.top, area->top - box.Height(), area->bottom);
    box = ZR_MovedBox(box, {x - box.left, y - box.top});
  }
  // A pure translation: a matrix computed from both boxes would also scale a little, by rounding.
  TrackedStep step = Finish(box, sides);
  step.change = CZR_Matrix::Translation((box.left - m_box.left) * kUnitsPerInch, (box.top - m_box.top) * kUnitsPerInch);
  return step;
}

TrackedStep TransformTracking::TrackResize(SnapSides sides, Point travel, unsigned modifiers) const {
  const bool aboutCenter = modifiers & kOption;
  Extent x{m_box.left, m_box.right, HasAny(sides, SnapSides::Left), aboutCenter};
  Extent y{m_box.top, m_box.bottom, HasAny(sides, SnapSides::Top), aboutCenter};
  const bool isWide = HasAny(sides, kAcross), isHigh = HasAny(sides, kDown);
  double width = isWide ? x.LengthAfterDrag(travel.x) : x.Length();
  double height = isHigh ? y.LengthAfterDrag(travel.y) : y.Length();

  std::optional<double> ratio;
  if ((modifiers & kShift || m_options.keepProportions) && x.Length() > kMeasurable && y.Length() > kMeasurable)
    ratio = y.Length() / x.Length();
  if (ratio) {
    // The side that was dragged leads, and the other one follows it in proportion.
    const bool widthLeads = isWide && (width != x.Length() || !isHigh);
    if (widthLeads)
      height = width * *ratio;
    else
      width = height / *ratio;
  }
  x.Resize(std::max(width, std::min(kSmallest, x.Length())));
  y.Resize(std::max(height, std::min(kSmallest, y.Length())));

  if (m_options.snaps) {
    const CZR_DoubleRect units = ZR_ScaledBox({x.low, y.low, x.high, y.high}, kUnitsPerInch);
    SnapSidesToLines(x, y, m_guides.SnapRect(units, sides), ratio);
  }
  return Finish({x.low, y.low, x.high, y.high}, sides);
}

TrackedStep TransformTracking::TrackRotate(Turning how, Point from, Point to, unsigned modifiers,
                                           std::span<const Point> outline) const {
  constexpr double kSteepest = 89;  // a skew by a right angle leaves nothing of an area
  // Both are counted from the centre.
  double angle = (std::atan2(from.y, from.x) - std::atan2(to.y, to.x)) * 180 / std::numbers::pi;
  angle = std::remainder(angle, 360);
  if (modifiers & kShift && m_options.angleStep > 0)
    angle = std::trunc(angle / m_options.angleStep) * m_options.angleStep;
  if (how != Turning::Rotate) angle = std::clamp(angle, -kSteepest, kSteepest);

  const CZR_Matrix turn = CZR_Matrix::Rotation(angle);
  // A skew is a turn that changes only x, or only y.
  const bool turnsX = how != Turning::SkewY, turnsY = how != Turning::SkewX;
  const Point center = m_box.Center() * kUnitsPerInch;
  TrackedStep step{.change = CZR_Matrix::Translation(-center.x, -center.y), .angle = angle, .center = m_box.Center()};
  step.change.Concat(CZR_Matrix::Affine(turnsX ? turn.m[0][0] : 1, turnsY ? turn.m[0][1] : 0, turnsX ? turn.m[1][0] : 0,
                                        turnsY ? turn.m[1][1] : 1, 0, 0));
  step.change.Translate(center.x, center.y);

  if (outline.empty()) return step;
  const auto turned = [&](Point at) { return step.change.TransformPoint(at) * (1 / kUnitsPerInch); };
  const Point first = turned(outline.front());
  step.box = {first.x, first.y, first.x, first.y};
  for (const Point at : outline) step.box.Include(turned(at));
  return step;
}
