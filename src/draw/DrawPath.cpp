// Outlines as cairo takes them: its coordinates wrap at 2^23 pixels, and slanted edges from 2^17 on fill nothing.
#include "draw/DrawPath.h"

#include <cairo.h>

#include <algorithm>
#include <array>
#include <cmath>

#include "draw/DrawContext.h"
#include "geometry/Boxes.h"
#include "geometry/VyrnPath.h"

namespace {
constexpr double kFarthest = 1 << 16;  // pixels
constexpr double kMark = 10;           // pixels

using Curve = std::array<Point, 4>;

CZR_DoubleRect BoxOf(std::span<const Point> points) {
  CZR_DoubleRect box{points[0].x, points[0].y, points[0].x, points[0].y};
  for (const Point& point : points) box.Include(point);
  return box;
}

CZR_DoubleRect Mapped(const CZR_DoubleRect& box, const cairo_matrix_t& matrix) {
  std::array<Point, 4> corners{
      {{box.left, box.top}, {box.right, box.top}, {box.right, box.bottom}, {box.left, box.bottom}}};
  for (Point& corner : corners) cairo_matrix_transform_point(&matrix, &corner.x, &corner.y);
  return BoxOf(corners);
}

Point Middle(Point a, Point b) { return (a + b) * 0.5; }

// What lies out of reach runs along the edge instead: around what is visible nothing changes, not even the winding.
class CutOutline {
 public:
  CutOutline(cairo_t* cairo, const CZR_DoubleRect& reach, Point start) : m_cairo(cairo), m_reach(reach), m_at(start) {
    const Point at = Clamped(start);
    cairo_move_to(m_cairo, at.x, at.y);
  }

  void LineTo(Point to) {
    std::array<double, 5> turns{1, 1, 1, 1, 1};  // where the line crosses an edge, and its end
    AddCrossings(m_at.x, to.x, turns[0], turns[1]);
    AddCrossings(m_at.y, to.y, turns[2], turns[3]);
    std::ranges::sort(turns);
    for (const double turn : turns) {
      const Point at = Clamped(turn >= 1 ? to : m_at + (to - m_at) * turn);
      cairo_line_to(m_cairo, at.x, at.y);
      if (turn >= 1) break;
    }
    m_at = to;
  }

  void CurveTo(const Curve& c, int depth = 0) {
    const CZR_DoubleRect box = BoxOf(c);
    if (m_reach.Contains(box)) {
      cairo_curve_to(m_cairo, c[1].x, c[1].y, c[2].x, c[2].y, c[3].x, c[3].y);
      m_at = c[3];
      return;
    }
    if (depth == 32 || !box.Overlaps(m_reach)) return LineTo(c[3]);
    const Point a = Middle(c[0], c[1]), b = Middle(c[1], c[2]), d = Middle(c[2], c[3]);
    const Point ab = Middle(a, b), bd = Middle(b, d), center = Middle(ab, bd);
    CurveTo({c[0], a, ab, center}, depth + 1);
    CurveTo({center, bd, d, c[3]}, depth + 1);
  }

 private:
  Point Clamped(Point p) const { return ZR_NearestInBox(p, m_reach); }
  void AddCrossings(double from, double to, double& first, double& second) const {
    if (from == to) return;
    first = std::clamp((m_reach.left - from) / (to - from), 0.0, 1.0);
    second = std::clamp((m_reach.right - from) / (to - from), 0.0, 1.0);
  }

  cairo_t* m_cairo;
  CZR_DoubleRect m_reach;  // a square around the origin
  Point m_at;
};

void AddNearPath(cairo_t* cairo, const CZR_VyrnPath& path, Point start) {
  cairo_move_to(cairo, start.x, start.y);
  for (const PathSegment segment : path.GetSegments()) {
    const Point end = segment.end->position;
    if (!segment.IsCurve()) {
      cairo_line_to(cairo, end.x, end.y);
      continue;
    }
    const Point first = segment.control1->position, second = segment.control2->position;
    cairo_curve_to(cairo, first.x, first.y, second.x, second.y, end.x, end.y);
  }
}

CZR_DoubleRect ReachOf(cairo_t* cairo) {
  double scale = 1, unused = 1;
  cairo_surface_get_device_scale(cairo_get_target(cairo), &scale, &unused);
  const double farthest = kFarthest / scale;
  return {-farthest, -farthest, farthest, farthest};
}

void AddFarPath(cairo_t* cairo, const CZR_VyrnPath& path, Point start, const cairo_matrix_t& matrix) {
  const auto toPixels = [&](Point p) {
    cairo_matrix_transform_point(&matrix, &p.x, &p.y);
    return p;
  };
  cairo_identity_matrix(cairo);
  CutOutline outline(cairo, ReachOf(cairo), toPixels(start));
  for (const PathSegment segment : path.GetSegments()) {
    if (segment.IsCurve())
      outline.CurveTo({toPixels(segment.start->position), toPixels(segment.control1->position),
                       toPixels(segment.control2->position), toPixels(segment.end->position)});
    else
      outline.LineTo(toPixels(segment.end->position));
  }
  cairo_set_matrix(cairo, &matrix);
}
}  // namespace

void ZR_AddPath(CZR_DrawContext& context, const CZR_VyrnPath& path) {
  const CZR_VyrnPathPoint* first = path.GetAnchor(0);
  if (!first) return;
  cairo_t* cairo = context.GetCairo();
  cairo_matrix_t matrix;
  cairo_get_matrix(cairo, &matrix);
  const CZR_DoubleRect box = Mapped(path.GetNodeBounds(), matrix);
  const CZR_DoubleRect reach = ReachOf(cairo);
  if (!box.Overlaps(reach)) return;  // also a box of no numbers
  if (reach.Contains(box))
    AddNearPath(cairo, path, first->position);
  else
    AddFarPath(cairo, path, first->position, matrix);
  if (path.IsClosed()) cairo_close_path(cairo);
}

void ZR_DrawSegmentWithNodes(CZR_DrawContext& context, const PathSegment& segment) {
  const Point start = segment.start->position, end = segment.end->position;
  context.MoveTo(start.x, start.y);
  if (segment.IsCurve())
    context.CurveTo(segment.control1->position.x, segment.control1->position.y, segment.control2->position.x,
                    segment.control2->position.y, end.x, end.y);
  else
    context.LineTo(end.x, end.y);
  context.Stroke();
  const double size = kMark / context.GetScale();
  for (const Point& at : {start, end}) context.AddRectangle(at.x - size / 2, at.y - size / 2, size, size);
  context.Fill();
}
