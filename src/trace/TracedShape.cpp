#include "trace/TracedShape.h"

#include "document/objects/VyrnObjectShape.h"
#include "geometry/Hull.h"
#include "trace/core/Boundaries.h"

namespace {

constexpr double kHullConcavity = 5;

ObjectPtr MakeBlackShape() {
  auto shape = std::make_unique<CZR_VyrnObjectShape>();
  ZR_ColorTraced(*shape, CZR_Color());
  return shape;
}

// Finds the pixels at the edge of the ink. The others lie inside of any hull.
std::vector<Point> FindRimPixels(const BitPlane& ink) {
  std::vector<Point> rim;
  for (long y = 0; y < ink.GetHeight(); ++y)
    for (long x = 0; x < ink.GetWidth(); ++x)
      if (ink.IsInk(x, y) &&
          !(ink.IsInk(x - 1, y) && ink.IsInk(x + 1, y) && ink.IsInk(x, y - 1) && ink.IsInk(x, y + 1)))
        rim.push_back({double(x), double(y)});
  return rim;
}

}  // namespace

ObjectPtr ZR_TraceShape(const BitPlane& ink, const TraceOptions& options, const CZR_VyrnProgress* progress) {
  ObjectPtr shape = MakeBlackShape();
  if (!ZR_Trace(ink, shape->GetPathList(), options, progress) || shape->GetPathCount() == 0) return nullptr;
  return shape;
}

ObjectPtr ZR_TraceOutlineHull(const BitPlane& ink, const CZR_VyrnProgress* progress) {
  const std::optional<BitPlane> silhouette = ZR_Silhouette(ink, {TurnPolicy::Black, 0}, progress);
  if (!silhouette) return nullptr;
  const std::vector<Point> hull = ZR_ConcaveHull(FindRimPixels(*silhouette), kHullConcavity, progress);
  if (hull.size() < 4) return nullptr;  // the hull has no area
  ObjectPtr shape = MakeBlackShape();
  for (const Point corner : hull) shape->GetPathList().LineTo(corner.x, corner.y);
  shape->GetPathList().EndPath(PathEnd::CloseIfMeeting);
  return shape;
}

void ZR_ColorTraced(CZR_VyrnObject& shape, const CZR_Color& color) {
  shape.SetFillColor(color);
  shape.SetStrokeColor(color);
}
