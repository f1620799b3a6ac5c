/*
 * Compares where registration marks were expected with where they were measured, and expresses the
 * difference as a shift, a scale and a turn. ZR_Correct derives these about the middle of the
 * expected corners, and GetMatrix combines them into one matrix. Both must keep to the same centre
 * and the same sign of the angle.
 */
#include "cutting/marks/Correction.h"

#include "geometry/Lines.h"

namespace {

constexpr double kShortestSide = 0.001;  // inches

Point Sides(const Corners& at) {
  return {ZR_Distance(at[TopLeft], at[TopRight]), ZR_Distance(at[TopRight], at[BottomRight])};
}

// Turns its own copy of the corners back first, so that a tilted sheet is measured along its edges
// and not along the axes.
Point Extent(Corners at, double turnedBy) {
  for (Point& corner : at) corner = CZR_Matrix::Rotation(-turnedBy).TransformPoint(corner);
  return {std::max(at[TopRight].x, at[BottomRight].x) - std::min(at[TopLeft].x, at[BottomLeft].x),
          std::max(at[BottomLeft].y, at[BottomRight].y) - std::min(at[TopLeft].y, at[TopRight].y)};
}

// NaN fails the comparisons, and the sum catches infinity.
bool Spans(Point size) { return size.x >= kShortestSide && size.y >= kShortestSide && std::isfinite(size.x + size.y); }

}  // namespace

CZR_Matrix RegMarkCorrection::GetMatrix() const {
  CZR_Matrix matrix = CZR_Matrix::Translation(-origin.x, -origin.y);
  // Stretching comes before turning, so that the scale acts along the expected axes.
  matrix.Stretch(scale.x, scale.y);
  matrix.Rotate(degrees);
  matrix.Translate(origin.x + offset.x, origin.y + offset.y);
  return matrix;
}

std::optional<RegMarkCorrection> ZR_Correct(CorrectionKind kind, const Corners& expected, const Corners& measured) {
  // The remainder lies between -180 and 180: 350 becomes -10.
  const double degrees = std::remainder(
      ZR_AngleBetweenLines(measured[TopLeft], measured[TopRight], expected[TopLeft], expected[TopRight]), 360);
  const bool byFour = kind == CorrectionKind::FourMarks;
  const Point wanted = byFour ? Extent(expected, 0) : Sides(expected);
  const Point found = byFour ? Extent(measured, degrees) : Sides(measured);
  // Sizes are divisors below, and the angle needs a measured top edge with some length, also with
  // four marks.
  if (!Spans(wanted) || !Spans(found) || !Spans(Sides(measured))) return std::nullopt;
  const Point origin = ZR_MidPoint(expected[TopLeft], expected[BottomRight]);
  return RegMarkCorrection{.offset = ZR_MidPoint(measured[TopLeft], measured[BottomRight]) - origin,
                           .scale = {found.x / wanted.x, found.y / wanted.y},
                           .origin = origin,
                           .degrees = degrees};
}
