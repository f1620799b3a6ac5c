#include "cutting/marks/RegMarkCorrection.h"

#include "geometry/Lines.h"

namespace {

constexpr double kShortestSide = 0.001;  // inches

Point Sides(const Corners& at) {
  return {ZR_Distance(at[TopLeft], at[TopRight]), ZR_Distance(at[TopRight], at[BottomRight])};
}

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

// Takes the corners of the unit square to them.
std::optional<CZR_Matrix> FromUnitSquare(const Corners& at) {
  const Point right = at[TopRight] - at[BottomRight], bottom = at[BottomLeft] - at[BottomRight];
  const Point skew = at[TopLeft] - at[TopRight] - bottom;
  const double area = ZR_Cross(right, bottom);
  if (area == 0) return std::nullopt;
  const double g = ZR_Cross(skew, bottom) / area, h = ZR_Cross(right, skew) / area;
  const Point u = at[TopRight] * (1 + g) - at[TopLeft], v = at[BottomLeft] * (1 + h) - at[TopLeft];
  return CZR_Matrix{{{u.x, u.y, g}, {v.x, v.y, h}, {at[TopLeft].x, at[TopLeft].y, 1}}};
}

// A map in perspective is the same at any scale, so this undoes it.
CZR_Matrix Adjugate(const CZR_Matrix& map) {
  CZR_Matrix adjugate;
  for (int i = 0; i < 3; ++i) {
    for (int j = 0; j < 3; ++j) {
      const auto *one = map.m[(i + 1) % 3], *other = map.m[(i + 2) % 3];
      adjugate.m[j][i] = one[(j + 1) % 3] * other[(j + 2) % 3] - one[(j + 2) % 3] * other[(j + 1) % 3];
    }
  }
  return adjugate;
}

}  // namespace

std::optional<CZR_Matrix> RegMarkCorrection::GetPerspective() const {
  if (!points) return std::nullopt;
  const std::optional<CZR_Matrix> from = FromUnitSquare(points->first), to = FromUnitSquare(points->second);
  return from && to ? std::optional(CZR_Matrix::Multiply(Adjugate(*from), *to)) : std::nullopt;
}

CZR_Matrix RegMarkCorrection::GetMatrix() const {
  CZR_Matrix matrix = CZR_Matrix::Translation(-origin.x, -origin.y);
  matrix.Stretch(scale.x, scale.y);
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
    degrees += std::remainder(other - degrees, 360) / 2;
  }
  const Point wanted = kind == FourMarks ? Extent(expected, 0) : Sides(expected);
  const Point found = kind == FourMarks ? Extent(measured, degrees) : Sides(measured);
  if (!Spans(wanted) || !Spans(found) || !Spans(Sides(measured))) return std::nullopt;
  const Point origin = Center(expected, byTwoEdges);
  return RegMarkCorrection{.offset = Center(measured, byTwoEdges) - origin,
                           .scale = {found.x / wanted.x, found.y / wanted.y},
                           .origin = origin,
                           .degrees = degrees,
                           .points = std::pair(expected, measured)};
}
