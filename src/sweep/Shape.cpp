#include "sweep/Shape.h"

#include <algorithm>
#include <cmath>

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

void Shape::Reserve(std::size_t edges) {
  m_points.reserve(edges);
  m_edges.reserve(edges);
}

std::size_t Shape::AppendPoint(Point at) {
  m_points.push_back(at);
  return m_points.size() - 1;
}

void Shape::AppendEdge(std::size_t start, std::size_t end) {
  if (start == end) return;
  m_edges.push_back({std::uint32_t(start), std::uint32_t(end)});
  m_isClean = false;
}

void Shape::Append(const Shape& other) {
  const auto first = std::uint32_t(m_points.size());
  m_points.insert(m_points.end(), other.m_points.begin(), other.m_points.end());
  for (const auto [start, end] : other.m_edges) m_edges.push_back({first + start, first + end});
  m_isClean = false;
}

std::vector<GridLine> Shape::GetGridLines() const {
  const auto rounded = [](double steps) { return std::int32_t(steps < 0 ? steps - 0.5 : steps + 0.5); };
  const auto toGrid = [&](std::size_t point) {
    const Point at = m_points[point] * kGrid;
    return GridPoint{rounded(at.y), rounded(at.x)};
  };
  std::vector<GridLine> lines;
  lines.reserve(m_edges.size());
  for (const auto [start, end] : m_edges) {
    const GridLine line{toGrid(start), toGrid(end)};
    if (line.from != line.to) lines.push_back(line);
  }
  return lines;
}

bool Shape::IsBalanced() const {
  std::vector<int> surplus(m_points.size());
  for (const auto [start, end] : m_edges) {
    ++surplus[start];
    --surplus[end];
  }
  return std::ranges::count(surplus, 0) == std::ssize(surplus);
}

std::vector<std::uint32_t> Shape::FindSuccessors(bool acrossFilled) const {
  // At most points, one edge arrives and one leaves: that is its successor.
  constexpr std::uint32_t kNone = -1, kSeveral = -2;
  std::vector<std::uint32_t> next(m_points.size(), kNone);  // the edge that leaves each point
  for (std::uint32_t edge = 0; edge < m_edges.size(); ++edge) {
    std::uint32_t& leaving = next[m_edges[edge].start];
    leaving = leaving == kNone ? edge : kSeveral;
  }
  struct Spoke {  // an edge at a point that several edges leave
    std::uint32_t point, edge;
    Point away;   // from the point
    bool leaves;  // false: it arrives
  };
  std::vector<Spoke> spokes;
  std::vector<std::uint32_t> successors(m_edges.size());
  for (std::uint32_t edge = 0; edge < m_edges.size(); ++edge) {
    const auto [start, end] = m_edges[edge];
    successors[edge] = next[end];
    if (next[start] == kSeveral) spokes.push_back({start, edge, VectorOf(edge), true});
    if (next[end] == kSeveral) spokes.push_back({end, edge, VectorOf(edge) * -1, false});
  }
  std::ranges::sort(spokes, {}, &Spoke::point);
  // Clockwise on the screen, from straight up.
  const auto direction = [](const Spoke& spoke) {
    const Point away = spoke.away;
    const double rise = away == Point{} ? 0 : away.y / (std::abs(away.x) + std::abs(away.y));
    return away.x >= 0 ? std::pair(0, rise) : std::pair(1, -rise);
  };

  std::vector<std::uint32_t> arriving, leaving;
  for (auto from = spokes.begin(), to = from; from != spokes.end(); from = to) {
    to = std::find_if(from, spokes.end(), [from](const Spoke& spoke) { return spoke.point != from->point; });
    std::ranges::sort(from, to, {}, direction);
    arriving.clear();
    leaving.clear();
    for (auto spoke = from; spoke != to; ++spoke) (spoke->leaves ? leaving : arriving).push_back(spoke->edge);
    // Around a point, edges arrive and leave by turns. Clockwise behind one that arrives lies its filled side, and
    // behind that the next one that leaves: across the filled side, this is its successor. Across the empty side, it is
    // the one that leaves before that.
    const std::size_t count = leaving.size(), behind = from->leaves ? 1 : 0;
    const std::size_t shift = acrossFilled ? behind : behind + count - 1;
    for (std::size_t i = 0; i < count; ++i) successors[arriving[i]] = leaving[(i + shift) % count];
  }
  return successors;
}

void Shape::VisitRings(const std::function<void(std::span<const Point>)>& use) const {
  if (!IsBalanced()) return;
  std::vector<std::uint32_t> next = FindSuccessors(true);
  constexpr std::uint32_t kVisited = -1;
  std::vector<Point> ring;
  for (std::uint32_t first = 0; first < m_edges.size(); ++first) {
    ring.clear();
    for (std::uint32_t edge = first; next[edge] != kVisited;) {
      ring.push_back(m_points[m_edges[edge].end]);
      edge = std::exchange(next[edge], kVisited);
    }
    if (!ring.empty()) use(ring);
  }
}

void Shape::TraceToPath(Path& path) const {
  path.Reset();
  VisitRings([&path](std::span<const Point> ring) {
    for (const Point at : ring) path.LineTo(at);
    path.Close();
  });
}

}  // namespace Sweep
