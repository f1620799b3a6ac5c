/*
 * Answers whether a place lies inside an area, or near one of its edges, by looking only at edges
 * listed for the cells around it. The constructor picks a cell size, lists the edges that pass
 * through each cell, and has FindInside settle which cell centers are inside. Contains starts from
 * the center's answer and flips it at each edge on the way to the place; HasEdgeAt measures
 * distances instead. Without edges or a cell size above 0, m_rows stays 0 and both give false.
 */
#include "geometry/AreaMap.h"

#include <algorithm>
#include <cmath>

#include "geometry/Boxes.h"
#include "geometry/Lines.h"

namespace {

// The ends must differ in y, or this divides by zero. Callers ask IsApart first, which is false
// for level edges, or compare the ends themselves.
double CrossingAtY(const AreaMap::Edge& edge, double y) {
  const auto& [from, to] = edge;
  return from.x + (y - from.y) / (to.y - from.y) * (to.x - from.x);
}
double CrossingAtX(const AreaMap::Edge& edge, double x) {
  const auto& [from, to] = edge;
  return from.y + (x - from.x) / (to.x - from.x) * (to.y - from.y);
}

// Whoever is on a line is beyond it, for all that follows.
constexpr bool IsApart(double a, double b, double at) { return (a > at) != (b > at); }
constexpr bool IsBetween(double at, double a, double b) { return (at > a) != (at > b); }

}  // namespace

AreaMap::AreaMap(std::vector<Edge> edges) : m_edges(std::move(edges)) {
  if (m_edges.empty()) return;
  constexpr double kCells = 4, kPassed = 8;  // about, for each edge
  const double count = double(m_edges.size());
  double length = 0;
  for (const auto& [from, to] : m_edges) length += ZR_Distance(from, to);
  m_box = ZR_UniteBoxes(m_edges, [](const Edge& edge) { return ZR_BoxBetween(edge.first, edge.second); });
  // The first size limits the number of cells, the second how many cells the edges pass in total.
  // For 100 edges in a box of 200 by 200 the first is 10; if each edge is 200 long, the second is
  // 25 and wins. The second also keeps a flat box from giving 0.
  m_side = std::max(std::sqrt(m_box.Width() * m_box.Height() / (kCells * count)), length / (kPassed * count));
  if (m_side <= 0) return;
  m_columns = std::size_t(m_box.Width() / m_side) + 1;
  m_rows = std::size_t(m_box.Height() / m_side) + 1;

  // Counts of 2, 0 and 3 become the beginnings 0, 2, 2, 5. Filling moves each beginning on to its
  // cell's end, 2, 2, 5, so that a cell's list begins where the previous one ends. Both passes
  // must visit the same cells.
  std::vector<std::uint32_t> begins(m_columns * m_rows + 1);
  for (const Edge& edge : m_edges) ForEachCell(edge, [&](std::size_t cell) { ++begins[cell + 1]; });
  for (std::size_t i = 1; i < begins.size(); ++i) begins[i] += begins[i - 1];
  m_passing.resize(begins.back());
  m_ends = std::move(begins);
  for (std::uint32_t i = 0; i < m_edges.size(); ++i)
    ForEachCell(m_edges[i], [&](std::size_t cell) { m_passing[m_ends[cell]++] = i; });
  FindInside();
}

AreaMap::Cells AreaMap::CellsIn(const CZR_DoubleRect& box) const {
  const auto number = [this](double distance, std::size_t count) {
    // Clamped before the conversion, as a negative double does not fit an unsigned number. Places
    // outside the box count to the cells at its border.
    return std::size_t(std::clamp(distance / m_side, 0., double(count - 1)));
  };
  return {number(box.left - m_box.left, m_columns), number(box.top - m_box.top, m_rows),
          number(box.right - m_box.left, m_columns), number(box.bottom - m_box.top, m_rows)};
}

void AreaMap::ForEachCell(const Edge& edge, const std::function<void(std::size_t)>& take) const {
  constexpr double kRounding = 1e-6;
  // An edge along the border of two cells is listed in both, so that rounding cannot hide it from
  // either.
  const double wider = m_side * kRounding;
  const CZR_DoubleRect box = ZR_Inset(ZR_BoxBetween(edge.first, edge.second), -wider);
  const Cells all = CellsIn(box);
  for (std::size_t row = all.top; row <= all.bottom; ++row) {
    CZR_DoubleRect part = box;
    if (edge.first.y != edge.second.y) {
      const double top = m_box.top + double(row) * m_side;
      const auto [left, right] = std::minmax({CrossingAtY(edge, top - wider), CrossingAtY(edge, top + m_side + wider)});
      part.left = std::max(part.left, left - wider), part.right = std::min(part.right, right + wider);
    }
    const Cells its = CellsIn(part);
    for (std::size_t column = its.left; column <= its.right; ++column) take(row * m_columns + column);
  }
}

void AreaMap::FindInside() {
  std::vector<std::vector<double>> crossings(m_rows);
  for (const Edge& edge : m_edges) {
    const Cells all = CellsIn(ZR_BoxBetween(edge.first, edge.second));
    for (std::size_t row = all.top; row <= all.bottom; ++row) {
      const double y = CenterOfRow(row);
      if (IsApart(edge.first.y, edge.second.y, y)) crossings[row].push_back(CrossingAtY(edge, y));
    }
  }
  m_isInside.reserve(m_columns * m_rows);
  for (std::vector<double>& its : crossings) {
    std::ranges::sort(its);
    // An odd number of crossings to the right means inside: with crossings at 2, 5, 9 and 12, a
    // center at 3 has three and is inside, one at 6 has two and is outside.
    for (std::size_t column = 0; column < m_columns; ++column)
      m_isInside.push_back((its.end() - std::ranges::upper_bound(its, CenterOfColumn(column))) % 2 == 1);
  }
}

// From the center of its cell the way leads along the row, and then along the column.
bool AreaMap::Contains(Point at) const {
  if (m_rows == 0 || !m_box.Contains(at)) return false;
  const Cells its = CellsIn({at.x, at.y, at.x, at.y});
  const Point center{CenterOfColumn(its.left), CenterOfRow(its.top)};
  const std::size_t cell = its.top * m_columns + its.left;
  bool isInside = m_isInside[cell];
  // Both legs of the way stay within this cell, so its own edges are enough. An edge that crosses
  // both legs flips the answer twice, which leaves it as it was.
  for (std::size_t i = cell > 0 ? m_ends[cell - 1] : 0; i < m_ends[cell]; ++i) {
    const Edge& edge = m_edges[m_passing[i]];
    const auto& [from, to] = edge;
    if (IsApart(from.y, to.y, center.y) && IsBetween(CrossingAtY(edge, center.y), center.x, at.x)) isInside = !isInside;
    if (IsApart(from.x, to.x, at.x) && IsBetween(CrossingAtX(edge, at.x), center.y, at.y)) isInside = !isInside;
  }
  return isInside;
}

bool AreaMap::HasEdgeAt(Point at, double near) const {
  const CZR_DoubleRect around = ZR_BoxAround(at, near);
  if (m_rows == 0 || !m_box.Overlaps(around)) return false;
  const Cells cells = CellsIn(around);
  for (std::size_t row = cells.top; row <= cells.bottom; ++row) {
    // Neighboring cells of a row have their lists side by side, so one run covers them all. An
    // edge may come up several times in it, which does no harm.
    const std::size_t first = row * m_columns + cells.left, last = row * m_columns + cells.right;
    for (std::size_t i = first > 0 ? m_ends[first - 1] : 0; i < m_ends[last]; ++i) {
      const auto& [from, to] = m_edges[m_passing[i]];
      if (ZR_DistanceToSegment(at, from, to) <= near) return true;
    }
  }
  return false;
}
