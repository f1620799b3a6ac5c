// A graph of points and directed edges. The sweep makes a clean polygon of any such graph.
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
  static constexpr double kGrid = 32;  // steps in a unit: points of a clean polygon lie on this grid

  struct Edge {
    std::uint32_t start, end;
  };

  Shape() = default;
  explicit Shape(std::span<const Path::Polyline> polylines);  // closes each polyline

  void Reserve(std::size_t edges);  // and as many points
  std::size_t AppendPoint(Point at);
  void AppendEdge(std::size_t start, std::size_t end);  // an edge from a point to itself is not added
  void Append(const Shape& other);
  std::span<const Point> GetPoints() const { return m_points; }
  std::span<const Edge> GetEdges() const { return m_edges; }
  std::vector<GridLine> GetGridLines() const;  // the edges, with points rounded to the grid; they must be in its reach
  bool IsBalanced() const;                     // true: as many edges leave each point as arrive there

  // Becomes the outline of the area that the rule fills in `source`, which may be this shape. No edges cross or repeat.
  // An edge that runs downwards has the filled side on its right, as seen on the screen; the winding is higher by one
  // there. False, and empty: the source is not balanced, or reaches beyond 8 million units.
  bool SweepFrom(const Shape& source, FillRule rule);

  // Calls use(points) for each closed loop of edges; the points are valid until it returns. Areas that touch at a point
  // have a loop each. A shape that is not balanced has none.
  void VisitRings(const std::function<void(std::span<const Point> ring)>& use) const;
  // Replaces the path's commands by closed sub-paths.
  void TraceToPath(Path& path) const;

  // Becomes the edges of a clean polygon, moved outwards by `distance` and joined. Sweep it with Positive afterwards.
  // `miterLimit` is the longest miter. False, and empty: the source is not clean.
  bool BuildOffset(const Shape& source, Join join, double distance, double miterLimit);

 private:
  Point VectorOf(std::size_t edge) const { return m_points[m_edges[edge].end] - m_points[m_edges[edge].start]; }
  // For each edge of a balanced shape, gives the next edge of its loop. At a point with several, that is the neighbour
  // across the filled side, or across the empty one.
  std::vector<std::uint32_t> FindSuccessors(bool acrossFilled) const;

  std::vector<Point> m_points;
  std::vector<Edge> m_edges;
  bool m_isClean = true;  // the edges are a sweep's, or there are none
};

}  // namespace Sweep
