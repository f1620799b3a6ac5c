#include "trace/core/Boundaries.h"

#include <queue>

#include "core/threads/Job.h"

namespace {

bool IsMajorityInk(const BitPlane& plane, long x, long y) {
  for (long r = 2; r <= 4; ++r) {
    long ink = 0, all = 0;
    for (long a = 1 - r; a < r; ++a, all += 4)
      ink += plane.IsInk(x + a, y + r - 1) + plane.IsInk(x + r - 1, y + a - 1) + plane.IsInk(x + a - 1, y - r) +
             plane.IsInk(x - r, y + a);
    if (2 * ink != all) return 2 * ink > all;
  }
  return false;
}

bool RandomBit(std::uint32_t x, std::uint32_t y) {
  // A bit for each byte, the first on the left.
  constexpr std::uint16_t kNoise[16] = {0b0110101101100111, 0b0001110101101000, 0b0001110110010000, 0b0100110001011111,
                                        0b1011111110110111, 0b1010001100001011, 0b0011100101111111, 0b1111010000001010,
                                        0b1010010010111010, 0b0001000000101010, 0b1001101000000100, 0b0011110110011001,
                                        0b1011000111101000, 0b0101110001011001, 0b1101001100111001, 0b1100001010101010};
  const std::uint32_t mixed = (x * 78898037u ^ y) * 94957459u;
  unsigned bit = 0;
  for (const int shift : {0, 8, 16, 24}) bit ^= kNoise[mixed >> shift >> 4 & 15] >> (15 - (mixed >> shift & 15));
  return bit & 1;
}

// Whether the inside of a boundary goes on in a pixel that it touches only at this corner. While a hole is followed,
// its paper is the plane's ink. So only those policies must ask for holes that are meant for real ink or paper.
bool JoinsDiagonal(const BitPlane& plane, PixelCorner at, bool isHole, TurnPolicy policy) {
  switch (policy) {
    case TurnPolicy::Black:
      return !isHole;
    case TurnPolicy::White:
      return isHole;
    case TurnPolicy::Left:
      return false;
    case TurnPolicy::Right:
      return true;
    case TurnPolicy::Minority:
      return !IsMajorityInk(plane, at.x, at.y);
    case TurnPolicy::Majority:
      return IsMajorityInk(plane, at.x, at.y);
    case TurnPolicy::Random:
      return RandomBit(at.x, at.y);
  }
  return false;
}

// Walks around the ink above and right of `start`. Returns the area inside, holes included.
long FollowBoundary(const BitPlane& plane, PixelCorner start, bool isHole, TurnPolicy policy,
                    std::vector<PixelCorner>& points) {
  points.clear();
  long area = 0;
  for (PixelCorner at = start, step{0, -1};;) {
    points.push_back(at);
    at = at + step;
    area += long{at.x} * step.y;
    if (at == start) return area;
    const auto [dx, dy] = step;
    // The two pixels ahead, to the left of the way and to its right, where the ink lies.
    const bool outerAhead = plane.IsInk(at.x + (dx + dy - 1) / 2, at.y + (dy - dx - 1) / 2);
    const bool innerAhead = plane.IsInk(at.x + (dx - dy - 1) / 2, at.y + (dy + dx - 1) / 2);
    if (outerAhead && (innerAhead || JoinsDiagonal(plane, at, isHole, policy)))
      step = {dy, -dx};
    else if (!innerAhead)
      step = {-dy, dx};
  }
}

// Calls visit(x, row, entering) for each upright edge of a pixel; entering: the inside lies to its right.
void ForUprightEdges(std::span<const PixelCorner> points, auto visit) {
  int before = points.back().y;
  for (const auto [x, y] : points) {
    if (y != before) visit(x, std::min(y, before), y < before);
    before = y;
  }
}

void InvertInside(BitPlane& plane, std::span<const PixelCorner> points) {
  ForUprightEdges(points, [&](int x, int row, bool) { plane.InvertBetween(x, points[0].x / 64 * 64, row); });
}

// Says in which boundary a pixel lies: the nearest edge to its left knows. Boundaries never cross, and all with an edge
// there have been found by the time that the search reaches the pixel.
class Containment {
 public:
  explicit Containment(long height) : m_rows(height) {}

  void Add(const Boundary& boundary, int index) {
    ForUprightEdges(boundary.points, [&](int x, int row, bool entering) {
      m_rows[row].push({x, entering ? index : boundary.parent});
    });
  }
  int Around(int x, int y) {  // ask within a row from left to right
    for (Row& row = m_rows[y]; !row.empty() && row.top().x <= x; row.pop()) m_current = row.top().boundaryToRight;
    return m_current;
  }
  void EndRow(int y) {
    m_rows[y] = {};
    m_current = Boundary::kOutermost;
  }

 private:
  struct Edge {
    int x, boundaryToRight;
    bool operator>(const Edge& other) const { return x > other.x; }
  };
  using Row = std::priority_queue<Edge, std::vector<Edge>, std::greater<>>;

  std::vector<Row> m_rows;
  int m_current = Boundary::kOutermost;
};

}  // namespace

std::optional<std::vector<Boundary>> ZR_FindBoundaries(const BitPlane& ink, const TraceOptions& options,
                                                       const CZR_VyrnProgress* progress) {
  BitPlane rest = ink;
  Containment containment(ink.GetHeight());
  std::vector<Boundary> boundaries;
  std::vector<PixelCorner> points;
  for (int y = int(ink.GetHeight()) - 1; y >= 0; --y) {
    if (progress && progress->IsCancelled()) return std::nullopt;
    for (auto found = rest.FindInk(0, y); found; found = rest.FindInk(*found, y)) {
      const int x = int(*found);
      const bool isHole = !ink.IsInk(x, y);
      const long area = FollowBoundary(rest, {x, y + 1}, isHole, options.turnPolicy, points);
      // Inverting the inside takes this ink away, and leaves its holes to be found as ink.
      InvertInside(rest, points);
      if (area <= options.despeckleSize) continue;
      boundaries.push_back({points, isHole, containment.Around(x, y)});
      containment.Add(boundaries.back(), int(boundaries.size()) - 1);
    }
    containment.EndRow(y);
  }
  return boundaries;
}

std::optional<BitPlane> ZR_Silhouette(const BitPlane& ink, const TraceOptions& options,
                                      const CZR_VyrnProgress* progress) {
  const std::optional<std::vector<Boundary>> boundaries = ZR_FindBoundaries(ink, options, progress);
  if (!boundaries) return std::nullopt;
  BitPlane silhouette(ink.GetWidth(), ink.GetHeight());
  for (const Boundary& boundary : *boundaries)
    if (boundary.parent == Boundary::kOutermost) InvertInside(silhouette, boundary.points);
  return silhouette;
}

std::vector<int> ZR_OrderByNesting(std::span<const Boundary> boundaries) {
  std::vector<std::vector<int>> children(boundaries.size());
  std::vector<int> waiting;  // the outlines still to be listed, the next one last
  for (int i = int(boundaries.size()) - 1; i >= 0; --i)
    (boundaries[i].parent == Boundary::kOutermost ? waiting : children[boundaries[i].parent]).push_back(i);

  std::vector<int> order;
  order.reserve(boundaries.size());
  while (!waiting.empty()) {
    const std::vector<int>& holes = children[waiting.back()];  // the last first
    order.push_back(waiting.back());
    waiting.pop_back();
    order.insert(order.end(), holes.rbegin(), holes.rend());
    for (const int hole : holes) waiting.insert(waiting.end(), children[hole].begin(), children[hole].end());
  }
  return order;
}
