// Digs the edges of a convex hull in, towards the points within.
#include <algorithm>
#include <optional>
#include <span>
#include <utility>

#include "core/threads/Job.h"
#include "geometry/Boxes.h"
#include "geometry/Hull.h"
#include "geometry/Lines.h"

namespace {

constexpr double kMostSearched = 0.6;  // of the width and height of all points

// Whether two lines meet, also where rounding has put an end just beside the other line. Lines that only lie on one
// line do not.
bool Meet(Point a, Point b, Point c, Point d) {
  constexpr double kRounding = 1e-7;
  const auto separates = [](Point from, Point to, Point p, Point q) {
    const auto [low, high] = std::minmax({ZR_Cross(to - from, p - from), ZR_Cross(to - from, q - from)});
    return low < -kRounding && high > kRounding;
  };
  if (!ZR_BoxBetween(a, b).Overlaps(ZR_BoxBetween(c, d))) return false;
  return (separates(a, b, c, d) && separates(c, d, a, b)) ||
         std::min({ZR_DistanceToSegment(b, c, d), ZR_DistanceToSegment(c, a, b), ZR_DistanceToSegment(d, a, b)}) <
             kRounding;
}

// Numbers of things by where they lie; about as many cells as asked for.
class Grid {
 public:
  Grid(const CZR_DoubleRect& area, std::size_t cells)
      : m_area(area),
        m_size(std::max({std::sqrt(area.Width() * area.Height() / double(cells)),
                         std::max(area.Width(), area.Height()) / double(cells), 1e-9})),
        m_columns(Column(area.right) + 1),
        m_cells(m_columns * (Row(area.bottom) + 1)) {}

  // Calls visit for each cell that the box touches.
  template <class Visit>
  void ForCells(const CZR_DoubleRect& box, Visit visit) {
    for (std::size_t column = Column(box.left), right = Column(box.right); column <= right; ++column) {
      for (std::size_t row = Row(box.top), bottom = Row(box.bottom); row <= bottom; ++row) {
        visit(m_cells[row * m_columns + column]);
      }
    }
  }

 private:
  std::size_t Column(double x) const { return std::size_t(std::clamp(x - m_area.left, 0., m_area.Width()) / m_size); }
  std::size_t Row(double y) const { return std::size_t(std::clamp(y - m_area.top, 0., m_area.Height()) / m_size); }

  CZR_DoubleRect m_area;
  double m_size;
  std::size_t m_columns;
  std::vector<std::vector<std::size_t>> m_cells;
};

class Digger {
 public:
  Digger(std::span<const Point> points, std::span<const Point> convex, const CZR_DoubleRect& area)
      : m_points(points),
        m_area(area),
        m_step(std::max(1., std::round(area.Width() * area.Height() / double(points.size())))),
        m_inner(area, points.size() / 4 + 1),
        m_edges(area, points.size() / 16 + 1) {
    for (std::size_t i = 0; i < points.size(); ++i) {
      m_inner.ForCells(ZR_BoxBetween(points[i], points[i]), [i](auto& cell) { cell.push_back(i); });
    }
    for (std::size_t i = 0; i + 1 < convex.size(); ++i) m_ring.push_back({convex[i], (i + 1) % (convex.size() - 1)});
    for (std::size_t corner = 0; corner < m_ring.size(); ++corner) AddEdge(corner);
  }

  // Digs once around the ring. Gives false when nothing was left to dig, or it is cancelled.
  bool Dig(double concavity, const CZR_VyrnProgress* progress) {
    bool dug = false;
    std::size_t corner = 0;
    do {
      const std::size_t next = m_ring[corner].next;
      if (!m_ring[corner].isFinal && ZR_Distance(m_ring[corner].at, m_ring[next].at) >= concavity) {
        if (progress && progress->IsCancelled()) return false;
        dug |= DigEdge(corner);
      }
      corner = next;
    } while (corner != 0);
    return dug;
  }

  std::vector<Point> GetRing() const {
    std::vector<Point> ring{m_ring[0].at};
    for (std::size_t i = 0, corner = 0; i < m_ring.size(); ++i) {
      corner = m_ring[corner].next;
      ring.push_back(m_ring[corner].at);
    }
    return ring;
  }

 private:
  struct Corner {  // with the edge that starts there
    Point at;
    std::size_t next;
    bool isFinal = false;
  };

  CZR_DoubleRect EdgeBox(std::size_t corner) const {
    return ZR_BoxBetween(m_ring[corner].at, m_ring[m_ring[corner].next].at);
  }

  void AddEdge(std::size_t corner) {
    m_edges.ForCells(EdgeBox(corner), [corner](auto& cell) { cell.push_back(corner); });
  }

  bool DigEdge(std::size_t corner) {
    const Point a = m_ring[corner].at, b = m_ring[m_ring[corner].next].at;
    CZR_DoubleRect box = EdgeBox(corner);
    std::optional<Point> middle = FindMidPoint(a, b, box);
    for (double margin = m_step; !middle && !IsWidest(box); margin += m_step) {
      box = {box.left - margin, box.top - margin, box.right + margin, box.bottom + margin};
      middle = FindMidPoint(a, b, box);
    }
    m_ring[corner].isFinal = !middle;
    if (!middle) return false;
    m_edges.ForCells(EdgeBox(corner), [corner](auto& cell) { std::erase(cell, corner); });
    m_ring.push_back({*middle, std::exchange(m_ring[corner].next, m_ring.size())});
    AddEdge(corner);
    AddEdge(m_ring.size() - 1);
    return true;
  }

  bool IsWidest(const CZR_DoubleRect& box) const {
    return box.Width() >= m_area.Width() * kMostSearched && box.Height() >= m_area.Height() * kMostSearched;
  }

  // The point that is seen from both ends at the smallest angles to the edge, which must be acute. No corner of the
  // ring is seen: its edges are in the way.
  std::optional<Point> FindMidPoint(Point a, Point b, const CZR_DoubleRect& box) {
    const Point along = (b - a) * (1 / ZR_Distance(a, b));
    std::optional<Point> best;
    double bestAtA = 1e-9, bestAtB = 1e-9;  // cosines
    m_inner.ForCells(box, [&](const auto& cell) {
      for (const std::size_t i : cell) {
        const Point at = m_points[i];
        if (ZR_Cross(along, at - a) < -1e-9) continue;  // behind the edge: the ring would cross itself
        const double atA = ZR_Dot(along, at - a) / ZR_Distance(a, at), atB = ZR_Dot(along, b - at) / ZR_Distance(b, at);
        if (!(atA > bestAtA && atB > bestAtB) || IntersectsRing(a, at) || IntersectsRing(b, at)) continue;
        best = at;
        bestAtA = atA;
        bestAtB = atB;
      }
    });
    return best;
  }

  // Edges that begin or end at `from` do not count.
  bool IntersectsRing(Point from, Point to) {
    bool crosses = false;
    m_edges.ForCells(ZR_BoxBetween(from, to), [&](const auto& cell) {
      crosses = crosses || std::ranges::any_of(cell, [&](std::size_t corner) {
                  const Point a = m_ring[corner].at, b = m_ring[m_ring[corner].next].at;
                  return a != from && b != from && Meet(from, to, a, b);
                });
    });
    return crosses;
  }

  std::span<const Point> m_points;
  CZR_DoubleRect m_area;
  double m_step;          // by which a search widens, more each time
  Grid m_inner, m_edges;  // of m_points, and of m_ring
  std::vector<Corner> m_ring;
};

}  // namespace

std::vector<Point> ZR_ConcaveHull(std::vector<Point> points, double concavity, const CZR_VyrnProgress* progress) {
  std::erase_if(points, [](Point at) { return !std::isfinite(at.x + at.y); });
  const std::vector<Point> convex = ZR_ConvexHull(points);
  if (convex.size() < 4) return convex;
  CZR_DoubleRect area = ZR_BoxBetween(convex[0], convex[0]);
  for (const Point at : convex) area.Include(at);
  if (!std::isfinite(area.Width() * area.Height())) return convex;
  Digger digger(points, convex, area);
  while (digger.Dig(concavity, progress)) {
  }
  return progress && progress->IsCancelled() ? std::vector<Point>() : digger.GetRing();
}
