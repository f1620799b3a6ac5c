#include "pathops/Gradients.h"

#include <algorithm>
#include <cmath>
#include <ranges>

#include "document/objects/Attributes.h"
#include "document/objects/VyrnObject.h"
#include "draw/VyrnGradient.h"
#include "geometry/Lines.h"

namespace {

constexpr std::size_t kMostSamples = 200;

template <class Edit>
void EditGradient(CZR_VyrnObject& object, Edit edit) {
  const GradientPtr own = object.GetGradient().value;
  if (!own) return;
  const auto edited = std::make_shared<CZR_VyrnGradient>(*own);
  edit(*edited);
  object.SetGradient(edited);
}

// A ramp after a matrix. Its lines of one colour lie across it: when they are skewed, the ramp turns otherwise than its
// ends do.
Point AcrossMoved(Point ramp, const CZR_Matrix& matrix) {
  const Point x = matrix.TransformVector({1, 0}), y = matrix.TransformVector({0, 1});
  const double size = ZR_Cross(x, y);
  const Point rise = Point{ramp.x * y.y - ramp.y * x.y, ramp.y * x.x - ramp.x * y.x};
  const double steep = ZR_Dot(rise, rise);
  if (!(steep > 0) || !std::isnormal(size)) return matrix.TransformVector(ramp);
  return rise * (ZR_Dot(ramp, ramp) * size / steep);
}

std::vector<Point> PointsOnKeptSide(const CZR_VyrnObject& object, const MirrorAxis& axis) {
  std::vector<Point> points;
  for (const auto& path : object.GetPathList().GetPaths()) {
    for (const Point at : path->Flatten({.step = 5}))
      if ((at.*axis.across - axis.at) * axis.kept > -0.5) points.push_back(at);
  }
  return points;
}

// The ramp along x or y that has the same colours between those points.
std::pair<Point, Point> Straightened(const GradientPoints& ramp, const std::vector<Point>& area, double Point::*way) {
  const Point from = ramp.start, to = ramp.end, run = to - from;
  const double steep = ZR_Dot(run, run);
  const auto [first, last] = std::ranges::minmax(area, {}, way);
  const auto shareAt = [&](Point at) { return ZR_Dot(at - from, run) / steep; };
  const auto [least, most] = std::ranges::minmax(area, {}, shareAt);
  const double size = last.*way - first.*way, share = shareAt(most) - shareAt(least);
  if (!std::isnormal(steep) || !(size > 0) || !(share > 0)) return {from, to};
  const double length = std::copysign(size / share, run.*way);
  Point start = first, end = last;
  start.*way = (length > 0 ? first : last).*way - shareAt(least) * length;
  end = start;
  end.*way += length;
  return {start, end};
}

// The stops of a gradient from the axis to the far end, by their distance from the axis. There is at least one.
std::vector<std::pair<double, CZR_VyrnGradientStop>> StopsFrom(CZR_VyrnGradient gradient, const MirrorAxis& axis) {
  const double start = gradient.m_displayed.start.*axis.across, length = gradient.m_displayed.end.*axis.across - start;
  const double onAxis = std::clamp((axis.at - start) / length, 0., 1.);
  if (onAxis > 0 && onAxis < 1) {
    std::vector<CZR_VyrnGradientStop>& all = gradient.GetStops();
    const std::size_t index = gradient.InsertStopAt(float(onAxis));
    if (index > 0 && index + 1 < all.size()) {
      const CZR_VyrnGradientStop &left = all[index - 1], &right = all[index + 1];
      const float share = (all[index].m_fOffset - left.m_fOffset) / (right.m_fOffset - left.m_fOffset);
      all[index].m_fOpacity = std::lerp(left.m_fOpacity, right.m_fOpacity, share);
    }
  }
  std::vector<std::pair<double, CZR_VyrnGradientStop>> stops;
  for (const CZR_VyrnGradientStop& stop : gradient.GetStops()) {
    stops.emplace_back((start + length * double(stop.m_fOffset) - axis.at) * axis.kept, stop);
  }
  std::ranges::stable_sort(stops, {}, [](const auto& stop) { return stop.first; });
  // Stops behind the axis go; one on it stays.
  while (stops.size() > 1 && stops[1].first <= 0) stops.erase(stops.begin());
  // The stop that was inserted on the axis may have been rounded to just beyond it. Then the one behind it is still
  // here.
  constexpr double kRounding = 1e-3;
  if (stops.size() > 1 && stops[0].first < -kRounding) stops.erase(stops.begin());
  stops[0].first = std::max(stops[0].first, 0.);
  return stops;
}

}  // namespace

void ZR_MoveGradient(CZR_VyrnObject& object, const CZR_Matrix& matrix) {
  EditGradient(object, [&matrix](CZR_VyrnGradient& gradient) {
    const Point start = gradient.m_displayed.start, end = gradient.m_displayed.end;
    gradient.Transform(matrix, true);
    gradient.ApplyMatrix();
    if (gradient.m_nType != CZR_VyrnGradient::kLinear) return;
    const Point from = matrix.TransformPoint(start), to = from + AcrossMoved(end - start, matrix);
    gradient.SetLinearPoints(from.x, from.y, to.x, to.y);
  });
}

// By least squares, around the middle of the nodes.
CZR_Matrix ZR_FitMatrix(const CZR_VyrnPathList& outline, const std::function<Point(Point)>& map) {
  std::vector<std::pair<Point, Point>> pairs;
  const std::size_t step = outline.GetPointCount() / kMostSamples + 1;
  std::size_t number = 0;
  for (const auto& path : outline.GetPaths()) {
    for (const CZR_VyrnPathPoint* node : path->GetPoints()) {
      if (number++ % step != 0) continue;
      const Point to = map(node->position);
      if (std::isfinite(to.x) && std::isfinite(to.y)) pairs.emplace_back(node->position, to);
    }
  }
  if (pairs.empty()) return {};
  Point from{}, to{};
  for (const auto& [a, b] : pairs) {
    from = from + a;
    to = to + b;
  }
  from = from * (1 / double(pairs.size()));
  to = to * (1 / double(pairs.size()));
  double xx = 0, xy = 0, yy = 0;
  Point byX{}, byY{};
  for (const auto& [a, b] : pairs) {
    const Point in = a - from, out = b - to;
    xx += in.x * in.x;
    xy += in.x * in.y;
    yy += in.y * in.y;
    byX = byX + out * in.x;
    byY = byY + out * in.y;
  }
  const double size = xx * yy - xy * xy;
  if (!(size > 1e-9 * (xx + yy) * (xx + yy))) return CZR_Matrix::Translation(to.x - from.x, to.y - from.y);
  const Point x = (byX * yy - byY * xy) * (1 / size), y = (byY * xx - byX * xy) * (1 / size);
  return CZR_Matrix::Multiply(CZR_Matrix::Translation(-from.x, -from.y),
                              CZR_Matrix::Affine(x.x, x.y, y.x, y.y, to.x, to.y));
}

void ZR_MirrorGradient(CZR_VyrnObject& object, const MirrorAxis& axis) {
  const std::vector<Point> kept = PointsOnKeptSide(object, axis);
  if (kept.empty()) return;
  EditGradient(object, [&](CZR_VyrnGradient& gradient) {
    if (gradient.m_nType != CZR_VyrnGradient::kLinear || gradient.GetStops().empty()) return;
    double Point::*const along = axis.across == &Point::x ? &Point::y : &Point::x;
    const Point ramp = gradient.m_displayed.end - gradient.m_displayed.start;
    // A ramp that runs across the axis turns back there: it gets its colours twice, from the axis to both sides.
    const bool turnsBack = std::abs(ramp.*axis.across) > std::abs(ramp.*along);
    auto [start, end] = Straightened(gradient.m_displayed, kept, turnsBack ? axis.across : along);
    gradient.SetLinearPoints(start.x, start.y, end.x, end.y);
    gradient.m_mTransform = {};
    if (!turnsBack) return;
    const auto stops = StopsFrom(gradient, axis);
    const double reach = std::max(stops.back().first, 1e-3);
    start.*axis.across = axis.at - reach, end.*axis.across = axis.at + reach;
    end.*along = start.*along;
    gradient.ClearStops();
    const auto add = [&](double at, CZR_VyrnGradientStop stop) {
      stop.m_fOffset = float(0.5 + at / reach / 2);
      gradient.GetStops().push_back(stop);
    };
    for (const auto& [distance, stop] : stops | std::views::reverse) add(-distance, stop);
    for (const auto& [distance, stop] : stops) add(distance, stop);
    gradient.SetLinearPoints(start.x, start.y, end.x, end.y);
  });
}
