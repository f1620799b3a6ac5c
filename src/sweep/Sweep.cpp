// A line goes down over pieces that do not cross, and counts the windings between them.
#include <algorithm>
#include <cmath>
#include <set>

#include "sweep/Shape.h"
#include "sweep/Snapping.h"

namespace Sweep {
namespace {

// Calls visit(piece, the winding to its left).
template <class Visit>
void ComputeWindings(Arrangement& all, Visit visit) {
  struct Crossed {
    GridLine line;
    std::uint32_t lower;
    mutable int windingRight = 0;
  };
  const auto isLeftOf = [](const Crossed& a, const Crossed& b) {
    if (a.line.from == b.line.from) return b.line.SideOf(a.line.to) > 0;
    return a.line.from > b.line.from ? b.line.SideOf(a.line.from) > 0 : a.line.SideOf(b.line.from) < 0;
  };
  const auto toCrossed = [&all](const Piece& piece) {
    return Crossed{{all.points[piece.upper], all.points[piece.lower]}, piece.lower};
  };
  std::set<Crossed, decltype(isLeftOf)> sweepLine;
  std::vector ending(all.points.size(), sweepLine.end());  // one of those at each point

  auto piece = all.pieces.begin();
  for (std::uint32_t point = 0; point < all.points.size(); ++point) {
    auto place = ending[point];
    while (place != sweepLine.end() && place != sweepLine.begin() && std::prev(place)->lower == point) --place;
    while (place != sweepLine.end() && place->lower == point) place = sweepLine.erase(place);
    const auto last = std::find_if(piece, all.pieces.end(), [point](const Piece& each) { return each.upper != point; });
    std::ranges::sort(piece, last, isLeftOf, toCrossed);
    for (; piece != last; ++piece) {
      const auto added = ending[piece->lower] = sweepLine.insert(place, toCrossed(*piece));
      const int left = added == sweepLine.begin() ? 0 : std::prev(added)->windingRight;
      added->windingRight = left + piece->weight;
      visit(*piece, left);
    }
  }
}

}  // namespace

bool Shape::SweepFrom(const Shape& source, FillRule rule) {
  const auto isInReach = [](Point at) {
    return std::abs(at.x) * kGrid < kMostSteps && std::abs(at.y) * kGrid < kMostSteps;
  };
  const bool isUsable = source.IsBalanced() && std::ranges::all_of(source.m_points, isInReach);
  const auto toGrid = [&source](std::size_t point) {
    return GridPoint{std::llround(source.m_points[point].y * kGrid), std::llround(source.m_points[point].x * kGrid)};
  };
  std::vector<GridLine> lines;
  lines.reserve(source.m_edges.size());
  for (const auto [start, end] : isUsable ? source.GetEdges() : std::span<const Edge>{}) {
    const GridLine line{toGrid(start), toGrid(end)};
    if (line.from != line.to) lines.push_back(line);
  }

  *this = {};
  Arrangement all = Snap(lines);
  m_points.reserve(all.points.size());
  m_edges.reserve(all.pieces.size());
  for (const auto [y, x] : all.points) AppendPoint({double(x) / kGrid, double(y) / kGrid});
  const auto isFilled = [rule](int winding) {
    if (rule == FillRule::NonZero) return winding != 0;
    return rule == FillRule::EvenOdd ? winding % 2 != 0 : winding > 0;
  };
  ComputeWindings(all, [&](const Piece& piece, int left) {
    const bool fillsRight = isFilled(left + piece.weight);
    if (fillsRight != isFilled(left)) {
      m_edges.push_back(fillsRight ? Edge{piece.upper, piece.lower} : Edge{piece.lower, piece.upper});
    }
  });
  return isUsable;
}

}  // namespace Sweep
