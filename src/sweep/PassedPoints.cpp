#include "sweep/PassedPoints.h"

#include <algorithm>
#include <cstdlib>

namespace Sweep {

// Whether a line passes the square of a step around a point, which lies in the line's box. Of the square's corners,
// only the upper left one belongs to it, so that none belongs to two squares.
static bool Passes(const GridLine& line, GridPoint at) {
  const auto [dy, dx] = line.to - line.from;
  const std::int64_t away = 2 * line.SideOf(at), reach = std::int64_t(std::abs(dx)) + std::abs(dy);
  return std::abs(away) < reach || (std::abs(away) == reach && away == std::int64_t(dx) - dy);
}

// Where points are dense, each row that a line meets is looked at. Where most rows would have none, a tree is faster.
PassedPoints::PassedPoints(std::span<const GridPoint> points, std::span<const GridLine> lines) : m_points(points) {
  constexpr std::int64_t kRowsForPoint = 8;
  std::int64_t rows = 0;
  for (const GridLine& line : lines) rows += std::abs(std::int64_t(line.to.y) - line.from.y);
  const std::int64_t height = points.empty() ? 0 : std::int64_t(points.back().y) - points.front().y + 1;
  if (std::max(rows, height) > kRowsForPoint * std::ssize(points)) {
    std::vector<GridLine> dots;
    dots.reserve(points.size());
    for (const GridPoint at : points) dots.push_back({at, at});
    m_tree.emplace(dots);
    return;
  }
  m_rows.reserve(std::size_t(height) + 1);
  for (std::uint32_t i = 0; i < points.size(); ++i) {
    while (std::ssize(m_rows) <= std::int64_t(points[i].y) - points.front().y) m_rows.push_back(i);
  }
  m_rows.push_back(std::uint32_t(points.size()));
}

void PassedPoints::Find(const BoxTree& lines, std::size_t place, const GridLine& line, Neighbours& near,
                        std::vector<std::uint32_t>& passed) const {
  const std::int64_t dy = line.to.y - line.from.y, dx = line.to.x - line.from.x;
  passed.clear();
  if (m_tree) {
    const auto [left, right] = std::minmax(line.from.x, line.to.x);
    const auto [top, bottom] = std::minmax(line.from.y, line.to.y);
    for (const std::uint32_t point : near.Find(*m_tree, lines, place, line)) {
      const auto [y, x] = m_points[point];
      if (x >= left && x <= right && y >= top && y <= bottom && Passes(line, {y, x})) passed.push_back(point);
    }
    std::ranges::sort(passed, {}, [&](std::uint32_t point) { return m_points[point].x * dx + m_points[point].y * dy; });
    return;
  }
  if (m_points.empty()) return;
  // Row by row, from below if the line runs up.
  const std::int32_t first = std::max(line.GetTop(), m_points.front().y),
                     last = std::min(std::max(line.from.y, line.to.y), m_points.back().y);
  for (std::int32_t row = first; row <= last; ++row) FindInRow(line, dy < 0 ? first + (last - row) : row, passed);
}

void PassedPoints::FindInRow(const GridLine& line, std::int32_t row, std::vector<std::uint32_t>& passed) const {
  const auto [left, right] = std::minmax(line.from.x, line.to.x);
  double from = left, to = right;
  if (line.from.y != line.to.y) {
    const double slope = double(line.to.x - line.from.x) / double(line.to.y - line.from.y);
    // Within the row, which is a step high, the line moves by the slope. The squares are a step wide.
    const double middle = line.from.x + (row - line.from.y) * slope, around = std::abs(slope) / 2 + 1;
    from = std::max(from, middle - around);
    to = std::min(to, middle + around);
  }
  const std::size_t before = passed.size(), place = std::size_t(row - m_points.front().y);
  const auto points = m_points.subspan(m_rows[place], m_rows[place + 1] - m_rows[place]);
  for (auto at = std::ranges::lower_bound(points, from, {}, &GridPoint::x); at != points.end() && at->x <= to; ++at) {
    if (Passes(line, *at)) passed.push_back(m_rows[place] + std::uint32_t(at - points.begin()));
  }
  if (line.to.x < line.from.x) std::reverse(passed.begin() + std::ptrdiff_t(before), passed.end());
}

}  // namespace Sweep
