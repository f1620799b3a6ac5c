#include "document/objects/VyrnObjectPath.h"

#include <algorithm>
#include <cmath>

#include "geometry/Lines.h"
#include "geometry/VyrnPathList.h"

CZR_VyrnObjectPath::CZR_VyrnObjectPath(const CZR_VyrnPathList& outline, const CZR_Matrix& matrix) {
  if (!outline.GetPath(0)) return;
  const std::unique_ptr<CZR_VyrnPath> path = outline.GetPath(0)->Clone();
  path->TransformOriginals(matrix);
  m_isClosed = path->IsClosed();
  for (const Point corner : path->Flatten({.step = 5})) {
    const double step = m_corners.empty() ? 0 : ZR_Distance(m_corners.back(), corner);
    if (!m_corners.empty() && !std::isnormal(step)) continue;
    m_distances.push_back(m_corners.empty() ? 0 : m_distances.back() + step);
    m_corners.push_back(corner);
  }
}

double CZR_VyrnObjectPath::FindDistanceOfPoint(Point at) const {
  double distance = 0, least = std::numeric_limits<double>::infinity();
  for (std::size_t i = 1; i < m_corners.size(); ++i) {
    const Point nearest = ZR_ClosestPointOnSegment(at, m_corners[i - 1], m_corners[i]);
    if (!(ZR_Distance(at, nearest) < least)) continue;
    least = ZR_Distance(at, nearest);
    distance = m_distances[i - 1] + ZR_Distance(m_corners[i - 1], nearest);
  }
  return distance;
}

CZR_VyrnObjectPath::Place CZR_VyrnObjectPath::GetPointAtDistance(double distance) const {
  if (!HasLength()) return {(m_corners.empty() ? Point{} : m_corners[0]) + Point{distance, 0}, {1, 0}};
  const double length = m_distances.back();
  if (distance >= length) distance = m_isClosed ? std::fmod(distance, length) : length - 1;
  const std::size_t to =
      std::upper_bound(m_distances.begin() + 1, m_distances.end() - 1, distance) - m_distances.begin();
  const Point from = m_corners[to - 1];
  const Point direction = (m_corners[to] - from) * (1 / ZR_Distance(from, m_corners[to]));
  return {from + direction * (distance - m_distances[to - 1]), direction};
}
