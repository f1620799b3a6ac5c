// Points, and directed edges between them. The sweep makes a clean polygon of any such graph.
#pragma once

#include <functional>
#include <span>
#include <vector>

#include "sweep/Grid.h"
#include "sweep/Path.h"

namespace Sweep {

enum class FillRule { EvenOdd, Positive, NonZero };
enum class Join { Bevel, Round, Miter };

class Shape {
 public:
  static constexpr double kGrid = 32;  // points of a clean polygon lie on that many steps a unit

  struct Edge {
    std::uint32_t start, end;
  };

  Shape() = default;
  explicit Shape(std::span<const Path::Polyline> polylines);  // each is closed

  std::size_t AppendPoint(Point at);
  void AppendEdge(std::size_t start, std::size_t end);  // none from a point to itself
  void Append(const Shape& other);
  std::span<const Point> GetPoints() const { return m_points; }
  std::span<const Edge> GetEdges() const { return m_edges; }
  std::vector<GridLine> GetGridLines() const;  // the edges; each point rounded to the grid, which is in reach
  bool IsBalanced() const;                     // as many edges leave each point as arrive

  // Becomes the outline of what the rule fills: no edges cross or repeat, and one that runs downwards has the filled
  // side on its right as seen on the screen, where windings are higher by one.
  // The source may be this one. False, and empty: it is not balanced, or beyond 8 million units.
  bool SweepFrom(const Shape& source, FillRule rule);

  // Calls use(points) for each loop of edges, which last until it is back. Where areas touch at a point, each has its
  // own. A shape that is not balanced has none.
  void VisitRings(const std::function<void(std::span<const Point> ring)>& use) const;
  // Closed sub-paths in place of the path's commands.
  void TraceToPath(Path& path) const;

  // Becomes the edges of a clean polygon, moved outwards by the distance and joined: to be swept with Positive. The
  // limit is the length of a miter. False, and empty: the source is not clean.
  bool BuildOffset(const Shape& source, Join join, double distance, double miterLimit);

 private:
  Point VectorOf(std::size_t edge) const { return m_points[m_edges[edge].end] - m_points[m_edges[edge].start]; }
  // For each edge of a balanced shape, the one that leaves its end next to it: across the filled side, or the other.
  std::vector<std::uint32_t> FindSuccessors(bool acrossFilled) const;

  std::vector<Point> m_points;
  std::vector<Edge> m_edges;
  bool m_isClean = true;
};

}  // namespace Sweep
