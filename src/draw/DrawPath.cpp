// Outlines as cairo takes them: its coordinates wrap at 2^23 pixels, and slanted edges from 2^17 on fill nothing.
#include "draw/DrawPath.h"

#include <cairo.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <functional>
#include <memory>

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

// Points beyond the reach are moved to its edge. That changes nothing in the visible part, not even the winding around
// it.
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

class PlainOutline {
 public:
  PlainOutline(cairo_t* cairo, Point start) : m_cairo(cairo) { cairo_move_to(cairo, start.x, start.y); }
  void LineTo(Point to) { cairo_line_to(m_cairo, to.x, to.y); }
  void CurveTo(const Curve& c) { cairo_curve_to(m_cairo, c[1].x, c[1].y, c[2].x, c[2].y, c[3].x, c[3].y); }

 private:
  cairo_t* m_cairo;
};

// Simplifies a sub-path where nobody sees it. Segments within a part of a pixel, or all beyond one side of the visible
// box, become one straight line, which does not change what is filled.
template <class Outline>
class SeenOutline {
 public:
  SeenOutline(Outline& outline, const CZR_DoubleRect& seen, double pixel, Point start)
      : m_outline(outline), m_seen(seen), m_near(pixel / 8) {
    StandAt(start);
  }

  void LineTo(Point to) { Add({m_last, to, to, to}, false); }
  void CurveTo(const Curve& curve) { Add(curve, true); }
  std::size_t Finish() {
    if (m_hasSkipped) m_outline.LineTo(m_last);
    return m_count + m_hasSkipped;
  }

 private:
  // A bit for each side of the visible box beyond which the point lies.
  unsigned SidesOf(Point p) const {
    return unsigned(p.x < m_seen.left) | unsigned(p.x > m_seen.right) << 1 | unsigned(p.y < m_seen.top) << 2 |
           unsigned(p.y > m_seen.bottom) << 3;
  }
  bool IsNear(Point p) const { return std::abs(p.x - m_at.x) < m_near && std::abs(p.y - m_at.y) < m_near; }

  // The outline has been drawn up to here.
  void StandAt(Point p) {
    m_at = m_last = p;
    m_sides = SidesOf(p);
    m_isNear = true;
    m_hasSkipped = false;
  }

  // Skips a segment if all since m_at still lies beyond one side, or near that point.
  bool MaySkip(const Curve& c) {
    const unsigned sides = m_sides & SidesOf(c[1]) & SidesOf(c[2]) & SidesOf(c[3]);
    const bool isNear = m_isNear && IsNear(c[1]) && IsNear(c[2]) && IsNear(c[3]);
    if (sides == 0 && !isNear) return false;
    m_sides = sides;
    m_isNear = isNear;
    m_last = c[3];
    m_hasSkipped = true;
    return true;
  }

  // Draws what was skipped as one line, or not at all if it has stayed near. From there the segment may be skipped,
  // too.
  void Add(const Curve& c, bool isCurve) {
    if (MaySkip(c)) return;
    if (m_hasSkipped) {
      if (!m_isNear) {
        m_outline.LineTo(m_last);
        ++m_count;
      }
      StandAt(m_isNear ? m_at : m_last);
      if (MaySkip(c)) return;
    }
    if (isCurve)
      m_outline.CurveTo(c);
    else
      m_outline.LineTo(c[3]);
    ++m_count;
    StandAt(c[3]);
  }

  Outline& m_outline;
  const CZR_DoubleRect m_seen;
  const double m_near;
  Point m_at;                 // up to where the outline was drawn
  Point m_last;               // up to where the sub-path was read
  unsigned m_sides = 0;       // beyond which all between these two lies, see SidesOf
  bool m_isNear = true;       // all between these two is near m_at
  bool m_hasSkipped = false;  // there is something between them
  std::size_t m_count = 0;
};

// `map` takes nodes to the outline's units.
template <class Outline, class Map>
void AddSegments(Outline& outline, const CZR_VyrnPath& path, Map map) {
  for (const PathSegment segment : path.GetSegments()) {
    if (segment.IsCurve())
      outline.CurveTo({map(segment.start->position), map(segment.control1->position), map(segment.control2->position),
                       map(segment.end->position)});
    else
      outline.LineTo(map(segment.end->position));
  }
}

CZR_DoubleRect ReachOf(cairo_t* cairo) {
  double scale = 1, unused = 1;
  cairo_surface_get_device_scale(cairo_get_target(cairo), &scale, &unused);
  const double farthest = kFarthest / scale;
  return {-farthest, -farthest, farthest, farthest};
}

// What of a long sub-path matters, in the context's units.
struct Seen {
  CZR_DoubleRect part;
  double pixel;
};

template <class Outline, class Map>
std::size_t AddSeen(Outline& outline, const CZR_VyrnPath& path, const Seen& seen, Point start, Map map) {
  SeenOutline thinned(outline, seen.part, seen.pixel, start);
  AddSegments(thinned, path, map);
  return thinned.Finish();
}

std::size_t AddNearPath(cairo_t* cairo, const CZR_VyrnPath& path, Point start, const Seen* seen) {
  PlainOutline outline(cairo, start);
  if (seen) return AddSeen(outline, path, *seen, start, std::identity());
  AddSegments(outline, path, std::identity());
  return path.GetPointCount();
}

// Adds a path that reaches further than cairo can count. It is cut off at that reach, which is in pixels, so its points
// are taken to pixels here and not by cairo.
std::size_t AddFarPath(cairo_t* cairo, const CZR_VyrnPath& path, Point start, const cairo_matrix_t& matrix,
                       const Seen* seen) {
  const auto toPixels = [&](Point p) {
    cairo_matrix_transform_point(&matrix, &p.x, &p.y);
    return p;
  };
  cairo_identity_matrix(cairo);
  CutOutline outline(cairo, ReachOf(cairo), toPixels(start));
  std::size_t count = path.GetPointCount();
  if (seen) {
    const Seen inPixels{Mapped(seen->part, matrix), 1};
    count = AddSeen(outline, path, inPixels, toPixels(start), toPixels);
  } else {
    AddSegments(outline, path, toPixels);
  }
  cairo_set_matrix(cairo, &matrix);
  return count;
}

std::size_t AddPath(cairo_t* cairo, const CZR_VyrnPath& path, const Seen* seen) {
  const CZR_VyrnPathPoint* first = path.GetAnchor(0);
  if (!first) return 0;
  cairo_matrix_t matrix;
  cairo_get_matrix(cairo, &matrix);
  const CZR_DoubleRect box = Mapped(path.GetNodeBounds(), matrix);
  const CZR_DoubleRect reach = ReachOf(cairo);
  if (!box.Overlaps(reach)) return 0;  // also a box of no numbers
  const std::size_t count = reach.Contains(box) ? AddNearPath(cairo, path, first->position, seen)
                                                : AddFarPath(cairo, path, first->position, matrix, seen);
  if (path.IsClosed()) cairo_close_path(cairo);
  return count;
}

Seen FindSeen(cairo_t* cairo, double reach) {
  cairo_matrix_t matrix;
  cairo_get_matrix(cairo, &matrix);
  double scale = 1, unused = 1;
  cairo_surface_get_device_scale(cairo_get_target(cairo), &scale, &unused);
  const double pixel = 1 / (scale * std::sqrt(std::abs(matrix.xx * matrix.yy - matrix.xy * matrix.yx)));
  CZR_DoubleRect part;
  cairo_clip_extents(cairo, &part.left, &part.top, &part.right, &part.bottom);
  const double margin = reach + 2 * pixel;
  return {{part.left - margin, part.top - margin, part.right + margin, part.bottom + margin}, pixel};
}

bool HasEnds(const cairo_path_t& path) {
  bool isOpen = false;
  for (int i = 0; i < path.num_data; i += path.data[i].header.length) {
    const cairo_path_data_type_t type = path.data[i].header.type;
    if (type == CAIRO_PATH_MOVE_TO && isOpen) return true;
    isOpen = type == CAIRO_PATH_LINE_TO || type == CAIRO_PATH_CURVE_TO;
  }
  return isOpen;
}

// Adds a segment of a copied path, and gives the point to which it leads. What closes the path becomes a line to its
// first point.
Point AddSegment(cairo_t* cairo, const cairo_path_data_t* data, Point first) {
  if (data->header.type == CAIRO_PATH_CURVE_TO) {
    cairo_curve_to(cairo, data[1].point.x, data[1].point.y, data[2].point.x, data[2].point.y, data[3].point.x,
                   data[3].point.y);
  } else {
    const Point to = data->header.type == CAIRO_PATH_CLOSE_PATH ? first : Point{data[1].point.x, data[1].point.y};
    cairo_line_to(cairo, to.x, to.y);
  }
  Point at;
  cairo_get_current_point(cairo, &at.x, &at.y);
  return at;
}
}  // namespace

void ZR_AddPath(CZR_DrawContext& context, const CZR_VyrnPath& path) { AddPath(context.GetCairo(), path, nullptr); }

std::size_t ZR_AddSeenPath(CZR_DrawContext& context, const CZR_VyrnPath& path, double reach) {
  constexpr std::size_t kLong = 1'000;
  const Seen seen = FindSeen(context.GetCairo(), reach);
  if (!path.GetNodeBounds().Overlaps(seen.part)) return 0;
  return AddPath(context.GetCairo(), path, path.GetPointCount() < kLong ? nullptr : &seen);
}

void ZR_CoarsenEdges(CZR_DrawContext& context, std::size_t segments) {
  // CAIRO_ANTIALIAS_FAST will not do: cairo 1.16 writes past its memory where each pixel of a row differs from the
  // next.
  if (segments >= 8 * kCrowded) cairo_set_antialias(context.GetCairo(), CAIRO_ANTIALIAS_NONE);
}

// Strokes after every 16 segments, since cairo's time grows faster than their number. The next part begins with the
// last segment once more, for the corner between them.
void ZR_StrokeInParts(CZR_DrawContext& context) {
  constexpr int kSegments = 16;
  cairo_t* const cairo = context.GetCairo();
  const std::unique_ptr<cairo_path_t, decltype(&cairo_path_destroy)> path(cairo_copy_path(cairo), cairo_path_destroy);
  const cairo_line_cap_t cap = cairo_get_line_cap(cairo);
  const bool fitsCorners = cap == CAIRO_LINE_CAP_ROUND && cairo_get_line_join(cairo) == CAIRO_LINE_JOIN_ROUND;
  if (cap != CAIRO_LINE_CAP_BUTT && !fitsCorners) {  // a part's caps would stick out where the line turns
    if (HasEnds(*path)) return context.Stroke();
    cairo_set_line_cap(cairo, CAIRO_LINE_CAP_BUTT);
  }
  cairo_new_path(cairo);
  Point first{}, at{};                         // of the sub-path, and up to where it was added
  const cairo_path_data_t* opening = nullptr;  // the segment after the first point
  int count = 0;
  for (int i = 0; i < path->num_data; i += path->data[i].header.length) {
    const cairo_path_data_t* const data = path->data + i;
    if (data->header.type == CAIRO_PATH_MOVE_TO) {
      cairo_move_to(cairo, data[1].point.x, data[1].point.y);
      first = at = {data[1].point.x, data[1].point.y};
      opening = nullptr;
      continue;
    }
    const Point before = at;
    at = AddSegment(cairo, data, first);
    if (!opening) opening = data;
    // The first segment comes once more, for the corner between it and the last.
    if (data->header.type == CAIRO_PATH_CLOSE_PATH) at = AddSegment(cairo, opening, first);
    if (++count % kSegments != 0) continue;
    cairo_stroke(cairo);
    // If the path was closed just now, this only paints its last line again: a new sub-path follows.
    cairo_move_to(cairo, before.x, before.y);
    at = AddSegment(cairo, data, first);
  }
  cairo_stroke(cairo);
  cairo_set_line_cap(cairo, cap);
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
