#include "cutting/marks/RegMarkCorrection.h"

#include "geometry/Boxes.h"
#include "geometry/Lines.h"
#include "geometry/Projective.h"

namespace {

constexpr double kShortestSide = 0.001;  // inches

Point Sides(const Corners& at) {
  return {ZR_Distance(at[TopLeft], at[TopRight]), ZR_Distance(at[TopRight], at[BottomRight])};
}

// Gives the sides of the box around the corners, once they are turned back.
Point Extent(Corners at, double turnedBy) {
  for (Point& corner : at) corner = CZR_Matrix::Rotation(-turnedBy).TransformPoint(corner);
  return {std::max(at[TopRight].x, at[BottomRight].x) - std::min(at[TopLeft].x, at[BottomLeft].x),
          std::max(at[BottomLeft].y, at[BottomRight].y) - std::min(at[TopLeft].y, at[TopRight].y)};
}

bool Spans(Point size) { return size.x >= kShortestSide && size.y >= kShortestSide && std::isfinite(size.x + size.y); }

double Turn(const Corners& expected, const Corners& measured, Corner from, Corner to) {
  return std::remainder(ZR_AngleBetweenLines(measured[from], measured[to], expected[from], expected[to]), 360);
}

Point Center(const Corners& at, bool byDiagonals) {
  const Point middle = ZR_MidPoint(at[TopLeft], at[BottomRight]);
  if (!byDiagonals) return middle;
  return ZR_SegmentIntersection(at[TopLeft], at[BottomRight], at[TopRight], at[BottomLeft]).value_or(middle);
}

std::optional<RegMarkCorrection> ByDiagonal(const Corners& expected, const Corners& measured, Corner from, Corner to) {
  const double wanted = ZR_Distance(expected[from], expected[to]), found = ZR_Distance(measured[from], measured[to]);
  if (!Spans({wanted, found})) return std::nullopt;
  const Point origin = ZR_MidPoint(expected[from], expected[to]);
  return RegMarkCorrection{.offset = ZR_MidPoint(measured[from], measured[to]) - origin,
                           .scale = {found / wanted, found / wanted},
                           .origin = origin,
                           .degrees = Turn(expected, measured, from, to)};
}

}  // namespace

CZR_Matrix RegMarkCorrection::GetMatrix() const {
  CZR_Matrix matrix = CZR_Matrix::Translation(-origin.x, -origin.y);
  matrix.Scale(scale.x, scale.y);
  matrix.Rotate(degrees);
  matrix.Translate(origin.x + offset.x, origin.y + offset.y);
  return matrix;
}

std::optional<RegMarkCorrection> ZR_Correct(CorrectionKind kind, const Corners& expected, const Corners& measured) {
  using enum CorrectionKind;
  if (kind == None || kind == Shift) return RegMarkCorrection{};
  if (kind == Falling) return ByDiagonal(expected, measured, TopLeft, BottomRight);
  if (kind == Rising) return ByDiagonal(expected, measured, BottomLeft, TopRight);

  double degrees = Turn(expected, measured, TopLeft, TopRight);
  const bool byTwoEdges = kind == TopAndSide || kind == TopAndBottom;
  if (byTwoEdges) {
    const double other = Turn(expected, measured, kind == TopAndSide ? TopRight : BottomLeft, BottomRight);
    degrees += std::remainder(other - degrees, 360) / 2;  // the mean of both, the short way round
  }
  const Point wanted = kind == FourMarks ? Extent(expected, 0) : Sides(expected);
  const Point found = kind == FourMarks ? Extent(measured, degrees) : Sides(measured);
  if (!Spans(wanted) || !Spans(found) || !Spans(Sides(measured))) return std::nullopt;
  const Point origin = Center(expected, byTwoEdges);
  const CZR_DoubleRect frame = ZR_BoxBetween(expected[TopLeft], expected[BottomRight]);
  return RegMarkCorrection{.offset = Center(measured, byTwoEdges) - origin,
                           .scale = {found.x / wanted.x, found.y / wanted.y},
                           .origin = origin,
                           .degrees = degrees,
                           .perspective = ZR_MapBoxOnto(frame, measured, frame)};
}
