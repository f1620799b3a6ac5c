#include "tools/Trail.h"

#include <cmath>
#include <numbers>

#include "document/objects/VyrnObjectShape.h"
#include "draw/DrawContext.h"
#include "geometry/Boxes.h"
#include "geometry/Hull.h"
#include "geometry/Polyline.h"
#include "geometry/fitting/BezierChain.h"
#include "trace/core/Trace.h"

namespace {

constexpr double kTremble = 1;  // units: smaller bends come from the hand and are smoothed

// Gives the mask's pixels per unit. The tip is a whole number of pixels wide, and enough of them for an exact outline;
// fewer if the mask would otherwise be too large to be traced quickly.
double ChooseResolution(const CZR_DoubleRect& box, double tipSize) {
  constexpr double kFewestAcrossTip = 48, kMostAcrossTip = 480, kMostPixels = 64e6, kLongestSide = 32000;
  const double wanted = std::clamp(std::ceil(tipSize), kFewestAcrossTip, kMostAcrossTip) / tipSize;
  return std::min({wanted, std::sqrt(kMostPixels / (box.Width() * box.Height())),
                   kLongestSide / std::max(box.Width(), box.Height())});
}

// Draws the area that the tip covers on its way into a mask, and traces that. False: there is no outline, see
// ZR_TrailToArea.
bool TraceSweep(std::span<const Point> trail, const Tip& tip, CZR_VyrnPathList& into) {
  constexpr double kMargin = 2;  // pixels
  CZR_DoubleRect box = ZR_BoxAround(trail.front(), tip.size / 2);
  for (const Point at : trail) box.Include(ZR_BoxAround(at, tip.size / 2));
  const double resolution = ChooseResolution(box, tip.size);
  if (!(tip.size * resolution >= 2)) return false;
  const long width = std::lround(box.Width() * resolution + 2 * kMargin);
  const long height = std::lround(box.Height() * resolution + 2 * kMargin);
  CZR_DrawContext mask;
  if (!mask.CreateSurface(width, height, SurfaceKind::Mask)) return false;
  CZR_Matrix toPixels = CZR_Matrix::Translation(-box.left, -box.top);
  toPixels.Scale(resolution, resolution);
  toPixels.Translate(kMargin, kMargin);
  mask.Transform(toPixels);
  constexpr int kByWinding = 0;
  mask.SetFillRule(kByWinding);
  tip.AddSweep(mask, trail);
  mask.Fill();
  mask.Flush();

  constexpr std::uint8_t kHalfCovered = 128;
  BitPlane ink(width, height);
  ink.AddInk([pixels = mask.GetPixelData(), stride = mask.GetStride()](long x, long y) {
    return pixels[y * stride + x] >= kHalfCovered;
  });
  if (!ZR_Trace(ink, into)) return false;
  into.TransformFromOriginals(toPixels.GetInverse());
  into.CommitPositions();
  return !into.GetPaths().empty();
}

}  // namespace

std::vector<Point> Tip::GetOutline(Point center) const {
  constexpr int kCorners = 64;  // a circle's area, but for a sixth of a percent
  const auto [left, top, right, bottom] = ZR_BoxAround(center, size / 2);
  if (isSquare) return {{left, top}, {right, top}, {right, bottom}, {left, bottom}, {left, top}};
  std::vector<Point> ring;
  for (int i = 0; i <= kCorners; ++i) {
    const double angle = 2 * std::numbers::pi * (i % kCorners) / kCorners;
    ring.push_back(center + Point{std::cos(angle), std::sin(angle)} * (size / 2));
  }
  return ring;
}

void Tip::AddSweep(CZR_DrawContext& context, std::span<const Point> way) const {
  const std::vector<Point> outline = GetOutline({});
  // Between two points the tip covers the hull of its outlines at both. A single point counts as both.
  for (std::size_t i = way.size() > 1 ? 1 : 0; i < way.size(); ++i) {
    const Point from = way[i > 0 ? i - 1 : 0], to = way[i];
    std::vector<Point> ends;
    for (const Point corner : outline) ends.insert(ends.end(), {from + corner, to + corner});
    const std::vector<Point> hull = ZR_ConvexHull(std::move(ends));
    context.MoveTo(hull.front().x, hull.front().y);
    for (const Point corner : hull) context.LineTo(corner.x, corner.y);
  }
}

ObjectPtr ZR_TrailToCurve(std::span<const Point> trail, double tolerance) {
  const std::vector<Point> line = ZR_ReducePolyline(trail, kTremble);
  if (line.size() < 2 || (line.size() == 2 && line.front() == line.back())) return nullptr;
  auto shape = std::make_unique<CZR_VyrnObjectShape>();
  shape->GetPathList().AddPath(ZR_FitBezierChain(trail, std::max(kTremble * kTremble, tolerance)));
  shape->UpdateTransform();
  return shape;
}

std::unique_ptr<CZR_VyrnPath> ZR_TrailToLoop(std::span<const Point> trail) {
  auto loop = std::make_unique<CZR_VyrnPath>();
  for (const Point at : ZR_ReducePolyline(trail, kTremble)) loop->AddPoint(at);
  loop->Close();
  loop->RecomputeBounds();
  return loop;
}

ObjectPtr ZR_TrailToArea(std::span<const Point> trail, const Tip& tip) {
  if (trail.empty() || !(tip.size > 0)) return nullptr;
  auto shape = std::make_unique<CZR_VyrnObjectShape>();
  CZR_VyrnPathList& outline = shape->GetPathList();
  const CZR_DoubleRect first = ZR_BoxAround(trail.front(), tip.size / 2);
  if (trail.size() > 1) {
    if (!TraceSweep(trail, tip, outline)) return nullptr;
  } else if (tip.isSquare) {
    outline.AddRect(first);
  } else {
    outline.AddCircle(first);
  }
  shape->UpdateTransform();
  return shape;
}
