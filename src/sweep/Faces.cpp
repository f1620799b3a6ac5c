#include "sweep/Faces.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "geometry/BoxTree.h"
#include "geometry/Boxes.h"
#include "geometry/Lines.h"
#include "geometry/VyrnPath.h"
#include "sweep/Snapping.h"

namespace Sweep {
namespace {

constexpr std::uint32_t kNone = -1;

// The polylines as lines of the grid, whose steps are that long. Snap makes points only where lines begin. So the last
// line of each polyline also runs back: its end is a point, too.
std::vector<GridLine> ToGrid(std::span<const Path::Polyline> lines, double step) {
  std::vector<GridLine> made;
  const auto isInReach = [=](Point at) { return std::max(std::abs(at.x), std::abs(at.y)) < kMostSteps * step; };
  for (const Path::Polyline& line : lines) {
    if (!std::ranges::all_of(line, isInReach)) continue;
    const std::size_t before = made.size();
    for (std::size_t i = 1; i < line.size(); ++i) {
      const auto round = [=](Point at) {
        return GridPoint{std::int32_t(std::llround(at.y / step)), std::int32_t(std::llround(at.x / step))};
      };
      const GridLine each{round(line[i - 1]), round(line[i])};
      if (each.from != each.to) made.push_back(each);
    }
    if (made.size() > before) made.push_back({made.back().to, made.back().from});
  }
  return made;
}

// Walks around the faces, which always lie on the same side of the way. Each piece is walked along twice, once for the
// face on either side: way 2 i leads down piece i, and way 2 i + 1 up.
class Walks {
 public:
  explicit Walks(const Arrangement& lines) : m_points(lines.points), m_pieces(lines.pieces) {
    m_firsts.resize(m_points.size() + 1);
    for (const Piece& piece : m_pieces) {  // first count the ways of each point, then add the counts up
      ++m_firsts[piece.upper + 1];
      ++m_firsts[piece.lower + 1];
    }
    for (std::size_t i = 1; i < m_firsts.size(); ++i) m_firsts[i] += m_firsts[i - 1];
    m_leaving.resize(2 * m_pieces.size());
    m_places.resize(m_leaving.size());
    std::vector<std::uint32_t> next(m_firsts.begin(), m_firsts.end() - 1);
    for (std::uint32_t way = 0; way < m_leaving.size(); ++way) m_leaving[next[GetStart(way)]++] = way;
    for (std::size_t point = 0; point < m_points.size(); ++point) {
      const auto first = m_leaving.begin() + m_firsts[point], last = m_leaving.begin() + m_firsts[point + 1];
      if (last - first > 2) std::sort(first, last, [this](auto a, auto b) { return IsBefore(a, b); });
    }
    for (std::uint32_t i = 0; i < m_leaving.size(); ++i) m_places[m_leaving[i]] = i;
  }

  std::size_t GetCount() const { return m_leaving.size(); }
  std::size_t GetPointCount() const { return m_points.size(); }
  std::uint32_t GetStart(std::uint32_t way) const {
    return way % 2 ? m_pieces[way / 2].lower : m_pieces[way / 2].upper;
  }
  GridPoint GetPoint(std::uint32_t way) const { return m_points[GetStart(way)]; }
  // The next way around the same face: of those that leave where this one ends, the neighbour of the way back.
  std::uint32_t GetNext(std::uint32_t way) const {
    const std::uint32_t back = way ^ 1, at = GetStart(back), place = m_places[back];
    return m_leaving[place > m_firsts[at] ? place - 1 : m_firsts[at + 1] - 1];
  }

 private:
  GridPoint VectorOf(std::uint32_t way) const { return GetPoint(way ^ 1) - GetPoint(way); }
  bool IsBefore(std::uint32_t a, std::uint32_t b) const {  // in the order of ways around their common start
    const GridPoint first = VectorOf(a), second = VectorOf(b), none{};  // a vector below none leads up
    if ((first < none) != (second < none)) return second < none;
    return std::int64_t(first.x) * second.y - std::int64_t(first.y) * second.x > 0;
  }

  std::span<const GridPoint> m_points;
  std::span<const Piece> m_pieces;
  std::vector<std::uint32_t> m_leaving;  // the ways that leave each point, in their order around it, point after point
  std::vector<std::uint32_t> m_firsts;   // where the ways of each point begin in m_leaving
  std::vector<std::uint32_t> m_places;   // where each way is in m_leaving
};

struct Ring {
  std::vector<std::uint32_t> ways{};
  double area = 0;  // below 0: the ring goes around other faces, on their outside
};

struct Rings {
  std::vector<Ring> all{};
  std::vector<std::uint32_t> ringOf{};  // of each way
};

// Divides the walks into rings that pass no point twice: as soon as a walk comes to a point again, the ways since then
// are a ring. A line that ends nowhere else is walked there and back, which is no ring.
Rings FindRings(const Walks& walks) {
  Rings rings{{}, std::vector<std::uint32_t>(walks.GetCount(), kNone)};
  std::vector<bool> isDone(walks.GetCount());
  std::vector<std::uint32_t> places(walks.GetPointCount(), kNone);  // where each point is in `open`
  std::vector<std::uint32_t> open;                                  // the ways that are in no ring yet
  const auto close = [&](std::size_t from) {
    Ring ring{{open.begin() + long(from), open.end()}};
    open.resize(from);
    for (const std::uint32_t way : ring.ways) places[walks.GetStart(way)] = kNone;
    if (ring.ways.size() < 3) return;  // there and back
    for (const std::uint32_t way : ring.ways) {
      const GridPoint at = walks.GetPoint(way), to = walks.GetPoint(way ^ 1);
      ring.area += (double(at.x) * to.y - double(at.y) * to.x) / 2;
      rings.ringOf[way] = std::uint32_t(rings.all.size());
    }
    rings.all.push_back(std::move(ring));
  };
  for (std::uint32_t first = 0; first < walks.GetCount(); ++first) {
    for (std::uint32_t way = first; !isDone[way]; way = walks.GetNext(way)) {
      isDone[way] = true;
      const std::uint32_t point = walks.GetStart(way);
      if (places[point] != kNone) close(places[point]);
      places[point] = std::uint32_t(open.size());
      open.push_back(way);
    }
    if (!open.empty()) close(0);
  }
  return rings;
}

Path::Polyline ToPolyline(const Walks& walks, const Ring& ring, double step) {
  Path::Polyline line;
  line.reserve(ring.ways.size());
  for (const std::uint32_t way : ring.ways) {
    const GridPoint at = walks.GetPoint(way);
    line.push_back(Point{double(at.x), double(at.y)} * step);
  }
  return line;
}

// Whether an area is wider than that somewhere. A strip's area is its width times half the length of its outline.
bool IsWide(const Path::Polyline& ring, double area, double width) {
  double length = ZR_Distance(ring.back(), ring.front());
  for (std::size_t i = 1; i < ring.size(); ++i) length += ZR_Distance(ring[i - 1], ring[i]);
  return 2 * area > width * length;
}

// The group of each ring. Rings that hang together by lines are in one group.
std::vector<std::uint32_t> FindGroups(const Rings& rings) {
  std::vector<std::uint32_t> groups(rings.all.size());
  for (std::uint32_t i = 0; i < groups.size(); ++i) groups[i] = i;
  const auto find = [&groups](std::uint32_t ring) {
    while (groups[ring] != ring) ring = groups[ring] = groups[groups[ring]];
    return ring;
  };
  for (std::size_t way = 0; way < rings.ringOf.size(); way += 2) {  // the rings on both sides of a piece
    if (rings.ringOf[way] != kNone && rings.ringOf[way + 1] != kNone)
      groups[find(rings.ringOf[way])] = find(rings.ringOf[way + 1]);
  }
  for (std::uint32_t i = 0; i < groups.size(); ++i) groups[i] = find(i);
  return groups;
}

}  // namespace

std::vector<Face> FindFaces(std::span<const Path::Polyline> lines, double step) {
  const Arrangement arrangement = Snap(ToGrid(lines, step), Directions::Ignored);
  const Walks walks(arrangement);
  const Rings rings = FindRings(walks);
  const std::vector<std::uint32_t> groups = FindGroups(rings);
  std::vector<Face> faces;
  std::vector<double> areas;
  std::vector<CZR_DoubleRect> boxes;
  std::vector<std::uint32_t> groupOf;  // of each face
  // First the faces' outlines.
  for (std::size_t i = 0; i < rings.all.size(); ++i) {
    const Ring& ring = rings.all[i];
    if (ring.area <= 0) continue;
    Path::Polyline outline = ToPolyline(walks, ring, step);
    if (!IsWide(outline, ring.area * step * step, 2 * step)) continue;
    groupOf.push_back(groups[i]);
    areas.push_back(ring.area);
    boxes.push_back(ZR_UniteBoxes(outline, [](Point at) { return ZR_BoxAround(at, 0); }));
    faces.push_back({std::move(outline)});
  }

  // Then the rings around the outside of each group of faces: it is an opening in the face that it lies in.
  std::vector<std::size_t> depths(rings.all.size());  // of groups
  const BoxTree tree(boxes);
  for (std::size_t i = 0; i < rings.all.size(); ++i) {
    const Ring& ring = rings.all[i];
    if (ring.area >= 0) continue;
    Path::Polyline outline = ToPolyline(walks, ring, step);
    const Point at = (outline[0] + outline[1]) * 0.5;  // no other line runs through the middle of an edge
    // All faces around the ring count for the depth of its group, and the smallest has the ring as an opening.
    std::optional<std::size_t> around;
    for (const std::size_t face : tree.FindOverlapping(ZR_BoxAround(at, 0))) {
      const bool isWithinRing = areas[face] <= -ring.area;
      if (isWithinRing || !ZR_PolygonContains(faces[face].outline, at)) continue;
      ++depths[groups[i]];
      if (!around || areas[face] < areas[*around]) around = face;
    }
    if (around) faces[*around].openings.push_back(std::move(outline));
  }
  for (std::size_t i = 0; i < faces.size(); ++i) faces[i].depth = depths[groupOf[i]];
  return faces;
}

}  // namespace Sweep
