#include "geometry/VyrnSegmentDrag.h"

#include <cmath>

#include "geometry/bezier/CubicBezier.h"

namespace {

// How much of the pull the second handle takes: near an end, the handle there does it all.
double GetSecondShare(double t) {
  const auto rise = [](double from) { return std::pow(std::max(6 * from - 1, 0.0) / 2, 3) / 2; };
  return t <= 0.5 ? rise(t) : 1 - rise(1 - t);
}

}  // namespace

CZR_VyrnSegmentDrag::CZR_VyrnSegmentDrag(const PathSegment& segment, Point grabbed) : m_segment(segment) {
  constexpr double kFromEnd = 0.001;  // no handle moves an end itself
  if (segment.IsCurve()) m_t = std::clamp(segment.GetCurve().NearestPoint(grabbed).t, kFromEnd, 1 - kFromEnd);
}

void CZR_VyrnSegmentDrag::Drag(Point by) const {
  const auto [start, control1, control2, end] = m_segment;
  CZR_VyrnPath& path = *start->GetPath();
  if (m_segment.IsCurve()) {
    const double u = 1 - m_t, share = GetSecondShare(m_t);
    control1->Place(control1->position + by * ((1 - share) / (3 * m_t * u * u)));
    control2->Place(control2->position + by * (share / (3 * m_t * m_t * u)));
  } else {
    start->Place(start->position + by);
    end->Place(end->position + by);
    if (path.IsClosed() && start->IsFirst()) path.GetLastPoint()->PlaceOn(*start);
    if (path.IsClosed() && end->IsLast()) path.GetFirstPoint()->PlaceOn(*end);
  }
  path.UpdateBoundsAndNotify();
}

CZR_VyrnPathPoint& ZR_InsertNode(const PathSegment& segment, Point near) {
  CZR_VyrnPath& path = *segment.start->GetPath();
  const std::size_t next = std::ranges::find(path.GetPoints(), segment.start) - path.GetPoints().begin() + 1;
  if (!segment.IsCurve())
    return path.InsertPoint(next, ZR_ClosestPointOnSegment(near, segment.start->position, segment.end->position));
  const CZR_CubicBezier curve = segment.GetCurve();
  const auto [first, second] = curve.Split(curve.NearestPoint(near).t);
  segment.control1->Place(first.control1);
  segment.control2->Place(second.control2);
  path.InsertPoint(next + 1, first.control2, PointKind::Control);
  CZR_VyrnPathPoint& node = path.InsertPoint(next + 2, first.end);
  path.InsertPoint(next + 3, second.control1, PointKind::Control);
  path.UpdateBoundsAndNotify();
  return node;
}
