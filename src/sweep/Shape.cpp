#include "sweep/Shape.h"

#include <algorithm>

#include "geometry/Lines.h"

namespace Sweep {

Shape::Shape(std::span<const Path::Polyline> polylines) {
  for (const Path::Polyline& line : polylines) {
    const std::size_t first = m_points.size();
    const std::size_t count = line.size() - (line.size() > 1 && line.front() == line.back());
    m_points.insert(m_points.end(), line.begin(), line.begin() + long(count));
    for (std::size_t i = 0; i < count; ++i) AppendEdge(first + i, first + (i + 1) % count);
  }
}

std::size_t Shape::AppendPoint(Point at) {
  m_points.push_back(at);
  return m_points.size() - 1;
}

void Shape::AppendEdge(std::size_t start, std::size_t end) {
  if (start == end) return;
  m_edges.push_back({start, end});
  m_isClean = false;
}

void Shape::Append(const Shape& other) {
  const std::size_t first = m_points.size();
  m_points.insert(m_points.end(), other.m_points.begin(), other.m_points.end());
  for (const auto [start, end] : other.m_edges) m_edges.push_back({first + start, first + end});
  m_isClean = false;
}

bool Shape::IsBalanced() const {
  std::vector<int> surplus(m_points.size());
  for (const auto [start, end] : m_edges) ++surplus[start], --surplus[end];
  return std::ranges::count(surplus, 0) == std::ssize(surplus);
}

std::vector<std::size_t> Shape::FindSuccessors(bool acrossFilled) const {
  struct Spoke {
    std::size_t point, edge;
    Point away;
    bool leaves;
  };
  std::vector<Spoke> spokes;
  spokes.reserve(2 * m_edges.size());
  for (std::size_t edge = 0; edge < m_edges.size(); ++edge) {
    spokes.push_back({m_edges[edge].start, edge, VectorOf(edge), true});
    spokes.push_back({m_edges[edge].end, edge, VectorOf(edge) * -1, false});
  }
  std::ranges::sort(spokes, {}, &Spoke::point);
  // Clockwise on the screen, from straight up.
  const auto direction = [](const Spoke& spoke) {
    const Point away = spoke.away;
    const double rise = away == Point{} ? 0 : away.y / (std::abs(away.x) + std::abs(away.y));
    return away.x >= 0 ? std::pair(0, rise) : std::pair(1, -rise);
  };

  std::vector<std::size_t> successors(m_edges.size()), arriving, leaving;
  for (auto from = spokes.begin(), to = from; from != spokes.end(); from = to) {
    to = std::find_if(from, spokes.end(), [from](const Spoke& spoke) { return spoke.point != from->point; });
    if (to - from > 2) std::ranges::sort(from, to, {}, direction);
    arriving.clear(), leaving.clear();
    for (auto spoke = from; spoke != to; ++spoke) (spoke->leaves ? leaving : arriving).push_back(spoke->edge);
    const std::size_t count = leaving.size(), shift = count + from->leaves - !acrossFilled;
    for (std::size_t i = 0; i < count; ++i) successors[arriving[i]] = leaving[(i + shift) % count];
  }
  return successors;
}

void Shape::TraceToPath(Path& path) const {
  path.Reset();
  if (!IsBalanced()) return;
  const std::vector<std::size_t> successors = FindSuccessors(true);
  std::vector<bool> visited(m_edges.size());
  for (std::size_t first = 0; first < m_edges.size(); ++first) {
    for (std::size_t edge = first; !visited[edge]; edge = successors[edge]) {
      visited[edge] = true;
      path.LineTo(m_points[m_edges[edge].end]);
    }
    path.Close();
  }
}

}  // namespace Sweep
