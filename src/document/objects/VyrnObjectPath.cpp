#include "document/objects/VyrnObjectPath.h"

#include <cmath>

#include "geometry/Lines.h"

bool CZR_VyrnObjectPath::BuildFromObject(const CZR_VyrnObject& source) {
  Clear();
  const CZR_VyrnPathList& outline = source.GetRenderPathList(RenderFlags::All);
  if (outline.GetPaths().size() != 1) return false;
  GetPathList().AddPathCopies(outline, PathCopy::ResetOriginals);
  GetPathList().Flatten({.step = 5});
  GetPathList().RecomputeBounds();
  if (m_text) m_text->LayoutOnPath();
  return true;
}

std::vector<Point> CZR_VyrnObjectPath::GetCorners() const {
  std::vector<Point> corners;
  if (GetPathList().GetPaths().size() != 1) return corners;
  for (const CZR_VyrnPathPoint* node : GetPathList().GetPath(0)->GetPoints()) {
    if (node->IsAnchor()) corners.push_back(node->position);
  }
  return corners;
}

std::optional<double> CZR_VyrnObjectPath::FindDistanceOfPoint(Point at) const {
  at = at * 96;
  const std::vector<Point> corners = GetCorners();
  double before = 0;
  for (std::size_t i = 1; i < corners.size(); ++i) {
    const Point nearest = ZR_ClosestPointOnSegment(at, corners[i - 1], corners[i]);
    if (ZR_Distance(at, nearest) < 4) return before + ZR_Distance(corners[i - 1], nearest);
    before += ZR_Distance(corners[i - 1], corners[i]);
  }
  return std::nullopt;
}

std::optional<CZR_VyrnObjectPath::Place> CZR_VyrnObjectPath::GetPointAtDistance(double distance) const {
  const std::vector<Point> corners = GetCorners();
  double length = 0;
  for (std::size_t i = 1; i < corners.size(); ++i) length += ZR_Distance(corners[i - 1], corners[i]);
  if (length == 0) return std::nullopt;
  if (distance >= length) distance = GetPathList().GetPath(0)->IsClosed() ? std::fmod(distance, length) : length - 1;
  std::size_t i = 1;
  double part = ZR_Distance(corners[0], corners[1]);
  while (i + 1 < corners.size() && distance >= part) {
    distance -= part;
    ++i;
    part = ZR_Distance(corners[i - 1], corners[i]);
  }
  const Point from = corners[i - 1], to = corners[i];
  return Place{part == 0 ? from : from + (to - from) * (distance / part), to};
}
