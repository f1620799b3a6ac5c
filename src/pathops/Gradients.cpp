#include "pathops/Gradients.h"

#include <algorithm>
#include <cmath>
#include <ranges>

#include "document/objects/Attributes.h"
#include "document/objects/VyrnObject.h"
#include "draw/VyrnGradient.h"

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

// Its stops from the axis to the far end, by their distance from the axis. There is at least one.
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
  while (stops.size() > 1 && stops[1].first <= 0) stops.erase(stops.begin());
  if (stops.size() > 1 && stops[0].first < -1e-3) stops.erase(stops.begin());
  stops[0].first = std::max(stops[0].first, 0.);
  return stops;
}

}  // namespace

void ZR_MoveGradient(CZR_VyrnObject& object, const CZR_Matrix& matrix) {
  EditGradient(object, [&matrix](CZR_VyrnGradient& gradient) {
    gradient.Transform(matrix, true);
    gradient.ApplyMatrix();
  });
}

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
  for (const auto& [a, b] : pairs) from = from + a, to = to + b;
  from = from * (1 / double(pairs.size())), to = to * (1 / double(pairs.size()));
  double xx = 0, xy = 0, yy = 0;
  Point byX{}, byY{};
  for (const auto& [a, b] : pairs) {
    const Point in = a - from, out = b - to;
    xx += in.x * in.x, xy += in.x * in.y, yy += in.y * in.y;
    byX = byX + out * in.x, byY = byY + out * in.y;
  }
  const double size = xx * yy - xy * xy;
  if (!(size > 1e-9 * (xx + yy) * (xx + yy))) return CZR_Matrix::Translation(to.x - from.x, to.y - from.y);
  const Point x = (byX * yy - byY * xy) * (1 / size), y = (byY * xx - byX * xy) * (1 / size);
  return CZR_Matrix::Multiply(CZR_Matrix::Translation(-from.x, -from.y),
                              CZR_Matrix::Affine(x.x, x.y, y.x, y.y, to.x, to.y));
}

void ZR_MirrorGradient(CZR_VyrnObject& object, const MirrorAxis& axis) {
  EditGradient(object, [&axis](CZR_VyrnGradient& gradient) {
    if (gradient.m_nType != CZR_VyrnGradient::kLinear || gradient.GetStops().empty()) return;
    double Point::*const along = axis.across == &Point::x ? &Point::y : &Point::x;
    Point start = gradient.m_displayed.start, end = gradient.m_displayed.end;
    if (std::abs(end.*axis.across - start.*axis.across) <= std::abs(end.*along - start.*along)) {
      end.*axis.across = start.*axis.across;
      return gradient.SetLinearPoints(start.x, start.y, end.x, end.y);
    }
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
    gradient.m_mTransform = {};
  });
}
