#include "geometry/Arc.h"

#include <numbers>

#include "geometry/Matrix.h"

using std::numbers::pi;

static CZR_Matrix FromUnitCircle(const Ellipse& ellipse) {
  const double cos = std::cos(ellipse.rotation), sin = std::sin(ellipse.rotation);
  const auto [rx, ry] = ellipse.radii;
  return CZR_Matrix::Affine(rx * cos, rx * sin, -ry * sin, ry * cos, ellipse.center.x, ellipse.center.y);
}

std::vector<CZR_CubicBezier> ZR_ArcToCubics(const Ellipse& ellipse, double start, double sweep) {
  if (!std::isfinite(start + sweep)) return {};
  sweep = std::clamp(sweep, -2 * pi, 2 * pi);
  // A quarter turn that was rounded up is one curve.
  const int count = int(std::ceil(std::abs(sweep) / (pi / 2 + 0.001)));
  const CZR_Matrix matrix = FromUnitCircle(ellipse);
  std::vector<CZR_CubicBezier> curves;
  Point from{std::cos(start), std::sin(start)};
  // `handle` is the length at which a cubic comes closest to an arc of the unit circle.
  for (int i = 1; i <= count; ++i) {
    const double angle = start + sweep * i / count, handle = 4. / 3 * std::tan(sweep / count / 4);
    const Point to{std::cos(angle), std::sin(angle)};
    curves.push_back({matrix.TransformPoint(from), matrix.TransformPoint(from + Point{-from.y, from.x} * handle),
                      matrix.TransformPoint(to - Point{-to.y, to.x} * handle), matrix.TransformPoint(to)});
    from = to;
  }
  return curves;
}

std::vector<CZR_CubicBezier> ZR_ArcToCubics(const ArcBetween& arc) {
  Ellipse ellipse{ZR_MidPoint(arc.from, arc.to), {std::abs(arc.radii.x), std::abs(arc.radii.y)}, arc.rotation};
  if (arc.from == arc.to || ellipse.radii.x == 0 || ellipse.radii.y == 0) return {};
  // Half the chord, in a space in which the ellipse is the unit circle.
  const Point axis{std::cos(arc.rotation), std::sin(arc.rotation)}, way = arc.to - ellipse.center;
  Point half{ZR_Dot(axis, way) / ellipse.radii.x, ZR_Cross(axis, way) / ellipse.radii.y};
  if (const double reach = ZR_Length(half); reach > 1) {
    ellipse.radii = ellipse.radii * reach;
    half = half * (1 / reach);
  }
  // The center lies beside the middle of the chord, so far that both ends are on the circle. There is such a place on
  // both sides: one gives the shorter arc that rises and the longer one that falls, the other the rest.
  const double aside = std::sqrt(std::max(0.0, 1 / ZR_Dot(half, half) - 1));
  const Point center = Point{-half.y, half.x} * (arc.large == arc.rising ? -aside : aside);
  const Point first = half * -1 - center, last = half - center;
  const double start = std::atan2(first.y, first.x);
  double sweep = std::atan2(last.y, last.x) - start;
  if (arc.rising ? sweep < 0 : sweep > 0) sweep += arc.rising ? 2 * pi : -2 * pi;
  ellipse.center = FromUnitCircle(ellipse).TransformPoint(center);
  std::vector<CZR_CubicBezier> curves = ZR_ArcToCubics(ellipse, start, sweep);
  if (curves.empty()) return curves;
  curves.front().start = arc.from;
  curves.back().end = arc.to;
  return curves;
}
