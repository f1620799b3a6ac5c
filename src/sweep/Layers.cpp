#include "sweep/Layers.h"

#include <atomic>
#include <bit>
#include <cmath>

#include "core/threads/Parallel.h"
#include "sweep/ScanLine.h"

namespace Sweep {
namespace {

using Numbers = std::vector<std::uint32_t>;

struct Place {         // between two outlines that are neighbours in a row
  Pile all{}, seen{};  // the areas that lie there, and those of them that are seen
};

struct Side {
  std::uint32_t area, line;  // a line of the area's outline
  friend auto operator<=>(const Side&, const Side&) = default;
};

struct SeenEdge {  // of what is seen of an area
  std::uint32_t area, start, end;
  Side side;  // on which the edge lies: the area's own, or a cover's
};

// The areas' lines. Where areas share a line, it is there once, and knows them all.
struct Lines {
  explicit Lines(std::span<const Shape> areas) {
    std::vector<std::pair<GridLine, std::uint32_t>> sorted;
    for (std::uint32_t i = 0; i < areas.size(); ++i) {
      for (const GridLine& line : areas[i].GetGridLines()) sorted.emplace_back(line, i);
    }
    std::ranges::sort(sorted);
    for (const auto& [line, area] : sorted) {
      if (all.empty() || all.back() != line) {
        all.push_back(line);
        firsts.push_back(std::uint32_t(areasOf.size()));
      }
      areasOf.push_back(area);
    }
    firsts.push_back(std::uint32_t(areasOf.size()));
  }

  // Gives the sides that lie on one another in these pieces, in the order of their areas.
  void ListSides(std::span<const Piece> pieces, std::vector<Side>& sides) const {
    sides.clear();
    for (const Piece& piece : pieces) {
      const auto line = std::uint32_t(piece.weight);  // Directions::Numbered
      for (std::uint32_t i = firsts[line]; i < firsts[line + 1]; ++i) sides.push_back({areasOf[i], line});
    }
    std::ranges::sort(sides);
  }

  std::vector<GridLine> all{};
  Numbers firsts{}, areasOf{};  // the areas of line i begin at firsts[i]
};

// Makes one edge of those that follow one another on one line: they were parted where lines cross it that are not seen.
// The edges are sorted by their starts.
void JoinParts(std::vector<SeenEdge>& edges) {
  constexpr std::uint32_t kNone = -1;
  Numbers next(edges.size(), kNone);         // the edge that goes on with the line of each
  std::vector<char> isWithin(edges.size());  // it goes on with another one's line
  for (std::size_t i = 0; i < edges.size(); ++i) {
    const auto leaving = std::ranges::equal_range(edges, edges[i].end, {}, &SeenEdge::start);
    if (leaving.size() != 1 || leaving[0].side != edges[i].side) continue;
    next[i] = std::uint32_t(&leaving[0] - edges.data());
    isWithin[next[i]] = true;
  }
  std::vector<SeenEdge> joined;
  joined.reserve(std::size_t(std::ranges::count(isWithin, false)));
  for (std::size_t i = 0; i < edges.size(); ++i) {
    if (isWithin[i]) continue;
    joined.push_back(edges[i]);
    for (std::uint32_t part = next[i]; part != kNone; part = next[part]) joined.back().end = edges[part].end;
  }
  edges = std::move(joined);
}

// Gives the edges of one area as a shape, which has only their own points, and takes their memory back.
SeenArea ToArea(std::vector<SeenEdge>& edges, std::span<const GridPoint> points) {
  std::ranges::sort(edges, {}, &SeenEdge::start);
  JoinParts(edges);
  SeenArea seen;
  seen.shape.Reserve(edges.size());
  seen.sides.reserve(edges.size());
  Numbers corners;  // of all points, those that the area has
  corners.reserve(edges.size());
  for (const SeenEdge& edge : edges) {
    if (!corners.empty() && corners.back() == edge.start) continue;
    corners.push_back(edge.start);
    const auto [y, x] = points[edge.start];
    seen.shape.AppendPoint({double(x) / Shape::kGrid, double(y) / Shape::kGrid});
  }
  const auto numberOf = [&corners](std::uint32_t point) {
    return std::size_t(std::ranges::lower_bound(corners, point) - corners.begin());
  };
  for (const SeenEdge& edge : edges) {
    seen.shape.AppendEdge(numberOf(edge.start), numberOf(edge.end));
    seen.sides.push_back(edge.side.area);
  }
  edges = {};
  return seen;
}

// Tells of which areas not all is seen. The strips fill it in together.
struct Changes {
  explicit Changes(std::size_t areas) : isCut(areas), hidden(areas) {}
  bool Has(std::size_t area) const { return isCut[area] || hidden[area] > 0; }

  std::vector<std::atomic<bool>> isCut;     // what is seen of it ends at another area's edge
  std::vector<std::atomic<double>> hidden;  // the length of its own edges that are not seen
};

// Goes down one strip, and gives the edges there of what is seen of each area.
std::vector<SeenEdge> FindEdges(const Arrangement& all, std::size_t strip, const Lines& lines, const ListSeen& listSeen,
                                Changes& changes) {
  std::vector<SeenEdge> found;
  std::vector<Side> sides;  // of the pieces that were passed last
  const auto pass = [&](const Place& left, std::span<const Piece> pieces) {
    lines.ListSides(pieces, sides);
    Place right{left.all};
    for (const auto [area, line] : sides) right.all.Toggle(area);  // who passes an area's edge comes into it, or out
    listSeen(right.all, right.seen);
    return right;
  };
  const auto add = [&](std::uint32_t area, std::uint32_t start, std::uint32_t end) {
    const auto own = std::ranges::lower_bound(sides, area, {}, &Side::area);
    const bool isOwn = own != sides.end() && own->area == area;
    if (!isOwn) changes.isCut[area] = true;
    found.push_back({area, start, end, isOwn ? *own : sides.back()});  // else the front one's of those that end here
  };
  // An area has an edge where it is seen on one side only. It runs down if that is the right one.
  GoDown<Place>(all, strip, pass, [&](const Piece& piece, const Place& left, const Place& right) {
    const Pile onOneSide = left.seen ^ right.seen;
    for (auto area = onOneSide.FindBehind(changes.hidden.size()); area; area = onOneSide.FindBehind(*area)) {
      const bool runsDown = right.seen.Has(*area);
      add(*area, runsDown ? piece.upper : piece.lower, runsDown ? piece.lower : piece.upper);
    }
    const GridPoint way = all.points[piece.lower] - all.points[piece.upper];
    for (const auto [area, line] : sides) {
      if (!onOneSide.Has(area)) changes.hidden[area] += std::hypot(way.x, way.y);
    }
  });
  return found;
}

}  // namespace

std::optional<std::uint32_t> Pile::FindBehind(std::size_t area) const {
  std::size_t word = std::min(area / 64, m_bits.size());
  std::uint64_t bits = word < m_bits.size() ? m_bits[word] & ((std::uint64_t(1) << area % 64) - 1) : 0;
  while (bits == 0 && word > 0) bits = m_bits[--word];
  if (bits == 0) return std::nullopt;
  return std::uint32_t(word * 64 + std::size_t(std::bit_width(bits)) - 1);
}

void Pile::Toggle(std::size_t area) {
  if (m_bits.size() <= area / 64) m_bits.resize(area / 64 + 1);
  m_bits[area / 64] ^= std::uint64_t(1) << area % 64;
  while (!m_bits.empty() && m_bits.back() == 0) m_bits.pop_back();
}

Pile operator^(Pile a, const Pile& b) {
  a.m_bits.resize(std::max(a.m_bits.size(), b.m_bits.size()));
  for (std::size_t word = 0; word < b.m_bits.size(); ++word) a.m_bits[word] ^= b.m_bits[word];
  return a;
}

std::vector<std::optional<SeenArea>> FindSeen(std::span<const Shape> areas, const ListSeen& listSeen) {
  Lines lines(areas);
  const Arrangement all = Snap(std::move(lines.all), Directions::Numbered);
  Changes changes(areas.size());
  std::vector<std::vector<SeenEdge>> found(all.strips.size());
  ZR_RunInParallel(found.size(),
                   [&](std::size_t strip) { found[strip] = FindEdges(all, strip, lines, listSeen, changes); });
  std::vector<std::vector<SeenEdge>> edges(areas.size());  // of areas that are not wholly seen
  for (std::vector<SeenEdge>& part : found) {
    for (const SeenEdge& edge : part) {
      if (changes.Has(edge.area)) edges[edge.area].push_back(edge);
    }
    part = {};
  }
  std::vector<std::optional<SeenArea>> seen(areas.size());
  ZR_RunInParallel(seen.size(), [&](std::size_t i) {
    if (!changes.Has(i)) return;
    seen[i] = ToArea(edges[i], all.points);
    seen[i]->hidden = changes.hidden[i];
  });
  return seen;
}

}  // namespace Sweep
