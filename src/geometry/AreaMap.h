// An area by its edges, for many questions about places. It is divided into cells, each of which knows what passes
// through it, and whether its center lies inside.
#pragma once

#include <cstdint>
#include <functional>
#include <utility>
#include <vector>

#include "geometry/Point.h"

class AreaMap {
 public:
  using Edge = std::pair<Point, Point>;
  explicit AreaMap(std::vector<Edge> edges);  // of closed polygons; what lies in an even number of them is outside

  bool Contains(Point at) const;
  bool HasEdgeAt(Point at, double near) const;

 private:
  struct Cells {  // numbers, the last ones included
    std::size_t left, top, right, bottom;
  };
  Cells CellsIn(const CZR_DoubleRect& box) const;
  // Not quite the middle: where edges cross that, drawings on a grid have places of their own, and an edge through the
  // corner of the way to such a place would count once too often.
  static constexpr double kCenter = 0.487139;
  double CenterOfColumn(std::size_t column) const { return m_box.left + (double(column) + kCenter) * m_side; }
  double CenterOfRow(std::size_t row) const { return m_box.top + (double(row) + kCenter) * m_side; }
  void ForEachCell(const Edge& edge, const std::function<void(std::size_t)>& take) const;
  void FindInside();

  std::vector<Edge> m_edges;
  CZR_DoubleRect m_box{};
  double m_side = 0;  // of a cell, units
  std::size_t m_columns = 0, m_rows = 0;
  std::vector<std::uint32_t> m_passing{}, m_ends{};  // edges, cell by cell, and where each cell's end
  std::vector<bool> m_isInside{};
};
