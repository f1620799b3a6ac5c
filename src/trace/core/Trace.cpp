/*
 * Turns images into ink, and ink into closed paths. ZR_InkOf and ZR_AddInkOfIndex fill a BitPlane
 * by handing it a test on the bytes at each place. ZR_Trace finds the boundaries of the ink, takes
 * them in nesting order, and fits a polygon, then corners, then perhaps joined curves to each. The
 * paths gather in a local list that reaches the caller's only at the end, so cancelling or running
 * out of memory before then leaves that list as it was.
 */
#include "trace/core/Trace.h"

#include "core/threads/Job.h"
#include "draw/Image.h"
#include "geometry/VyrnPathList.h"
#include "trace/core/Boundaries.h"
#include "trace/core/Curves.h"
#include "trace/core/Polygon.h"

namespace {

// isInk is shown the bytes of a pixel.
void AddInkOfPixels(BitPlane& plane, const CZR_Image& image, const CZR_Rect& crop, auto isInk) {
  const std::uint8_t* const pixels = image.GetPixels().data();
  const long step = image.GetBytesPerPixel(), width = image.GetWidth(), height = image.GetHeight();
  const long left = crop.left, top = crop.top;
  const auto inside = [=](long x, long y) { return isInk(pixels + ((y + top) * width + x + left) * step); };
  // A crop wholly within the picture needs no test of each pixel's place. Otherwise the slower
  // test below runs before any byte is read: with left at -2, x of 0 and 1 give paper.
  if (left >= 0 && top >= 0 && left + plane.GetWidth() <= width && top + plane.GetHeight() <= height)
    return plane.AddInk(inside);
  plane.AddInk([=](long x, long y) {
    return x + left >= 0 && x + left < width && y + top >= 0 && y + top < height && inside(x, y);
  });
}

std::vector<TracedSegment> FitCurves(const Boundary& boundary, const TraceOptions& options) {
  std::vector<Point> polygon = ZR_FitPolygon(boundary.points);
  // Turned round while these are still plain points. Finished segments would also need their
  // control points and ends exchanged.
  if (boundary.isHole) std::ranges::reverse(polygon);
  const std::vector<RoundedVertex> outline = ZR_FitCorners(polygon, options.cornerThreshold);
  if (options.optimizeCurves) return ZR_MergeCurveSegments(outline, options.curveTolerance);
  std::vector<TracedSegment> segments(outline.size());
  std::ranges::transform(outline, segments.begin(), &RoundedVertex::segment);
  return segments;
}

std::unique_ptr<CZR_VyrnPath> MakePath(std::span<const TracedSegment> segments) {
  auto path = std::make_unique<CZR_VyrnPath>();
  // The outline is closed, so the last segment ends where the first begins. There must be at least
  // one segment.
  path->AddPoint(segments.back().end);
  for (const auto& [control1, control2, end, isCorner] : segments) {
    // A corner is two straight lines that meet at control2; its control1 is not used.
    if (isCorner) {
      path->AddPoint(control2);
      path->AddPoint(end);
    } else {
      path->CurveTo(control1.x, control1.y, control2.x, control2.y, end.x, end.y);
    }
  }
  path->SetClosed(true);
  path->RecomputeBounds();
  return path;
}

}  // namespace

BitPlane ZR_InkOf(const CZR_Image& image, int level, const CZR_Rect* crop) {
  const CZR_Rect rect = crop ? *crop : image.GetRect();
  BitPlane plane(rect.Width(), rect.Height());
  // Comparing the sum with three times the level avoids rounding a mean: at level 127 a sum of 381
  // is ink, and 382 is not.
  if (image.GetBitsPerPixel() == 8)
    AddInkOfPixels(plane, image, rect, [level](const std::uint8_t* grey) { return *grey <= level; });
  else
    AddInkOfPixels(plane, image, rect,
                   [level](const std::uint8_t* rgb) { return rgb[0] + rgb[1] + rgb[2] <= 3 * level; });
  return plane;
}

void ZR_AddInkOfIndex(BitPlane& plane, const CZR_Image& image, int index, const CZR_Rect& crop) {
  AddInkOfPixels(plane, image, crop, [index](const std::uint8_t* byte) { return *byte == index; });
}

bool ZR_Trace(const BitPlane& ink, CZR_VyrnPathList& into, const TraceOptions& options,
              const CZR_VyrnProgress* progress) try {
  std::optional<std::vector<Boundary>> boundaries = ZR_FindBoundaries(ink, options, progress);
  if (!boundaries) return false;
  CZR_VyrnPathList traced;
  for (const int index : ZR_OrderByNesting(*boundaries)) {
    if (progress && progress->IsCancelled()) return false;
    // Moved out, so that the boundary's points go once they are fitted.
    const Boundary boundary = std::move((*boundaries)[index]);
    traced.AddPath(MakePath(FitCurves(boundary, options)));
  }
  traced.MovePathsTo(into);
  return true;
} catch (const std::bad_alloc&) {
  return false;
}
