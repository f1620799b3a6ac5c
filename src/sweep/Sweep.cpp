// A line goes down over pieces that do not cross, and counts the windings between them.
#include <algorithm>
#include <cmath>
#include <iterator>
#include <set>

#include "core/threads/Parallel.h"
#include "core/threads/Stopping.h"
#include "sweep/Shape.h"
#include "sweep/Snapping.h"

namespace Sweep {
namespace {

// A piece that the line crosses now.
struct Crossed {
  GridLine line;
  std::uint32_t lower;
  mutable int windingRight = 0;
};

struct IsLeftOf {
  bool operator()(const Crossed& a, const Crossed& b) const {
    if (a.line.from == b.line.from) return b.line.SideOf(a.line.to) > 0;
    return a.line.from > b.line.from ? b.line.SideOf(a.line.from) > 0 : a.line.SideOf(b.line.from) < 0;
  }
};

// The pieces that come into a strip, whose first point this is, from above.
std::vector<Piece> ListEntering(const Arrangement& all, std::size_t first) {
  std::vector<Piece> entering;
  for (const Piece& piece : all.acrossStrips) {
    if (piece.upper < first && piece.lower >= first) entering.push_back(piece);
  }
  return entering;
}

// Calls visit(piece, the winding to its left) for the pieces that begin in a strip.
template <class Visit>
void ComputeWindings(const Arrangement& all, std::size_t strip, Visit visit) {
  const bool isLast = strip + 1 == all.strips.size();
  const std::size_t first = all.strips[strip], end = isLast ? all.points.size() : all.strips[strip + 1];
  const auto toCrossed = [&all](const Piece& piece) {
    return Crossed{{all.points[piece.upper], all.points[piece.lower]}, piece.lower};
  };
  std::set<Crossed, IsLeftOf> sweepLine;
  std::vector ending(end - first, sweepLine.end());  // one of those at each point
  const auto insert = [&](const Piece& piece, auto place) {
    const auto added = sweepLine.insert(place, toCrossed(piece));
    const int left = added == sweepLine.begin() ? 0 : std::prev(added)->windingRight;
    added->windingRight = left + piece.weight;
    if (piece.lower < end) ending[piece.lower - first] = added;
    return left;
  };

  std::vector<Piece> here = ListEntering(all, first);
  std::ranges::sort(here, IsLeftOf(), toCrossed);
  for (const Piece& piece : here) insert(piece, sweepLine.end());

  auto piece = std::ranges::lower_bound(all.pieces, first, {}, &Piece::upper);
  for (std::size_t point = first; point < end; ++point) {
    if (point % 256 == 0) ZR_StopIfAsked();
    // The pieces that end here lie side by side: from the one that is known, back to the leftmost, and then all go.
    auto place = ending[point - first];
    while (place != sweepLine.end() && place != sweepLine.begin() && std::prev(place)->lower == point) --place;
    while (place != sweepLine.end() && place->lower == point) place = sweepLine.erase(place);
    here.clear();
    for (; piece != all.pieces.end() && piece->upper == point; ++piece) here.push_back(*piece);
    std::ranges::sort(here, IsLeftOf(), toCrossed);
    for (const Piece& each : here) visit(each, insert(each, place));
  }
}

bool Fills(FillRule rule, int winding) {
  if (rule == FillRule::NonZero) return winding != 0;
  return rule == FillRule::EvenOdd ? winding % 2 != 0 : winding > 0;
}

bool IsInReach(const Shape& shape) {
  return std::ranges::all_of(shape.GetPoints(), [](Point at) {
    return std::abs(at.x) * Shape::kGrid < kMostSteps && std::abs(at.y) * Shape::kGrid < kMostSteps;
  });
}

}  // namespace

bool Shape::SweepFrom(const Shape& source, FillRule rule) {
  const bool isUsable = source.IsBalanced() && IsInReach(source);
  std::vector<GridLine> lines = isUsable ? source.GetGridLines() : std::vector<GridLine>();
  *this = {};
  Arrangement all = Snap(std::move(lines));
  std::vector<std::vector<Edge>> edges(all.strips.size());
  ZR_RunInParallel(edges.size(), [&](std::size_t strip) {
    ComputeWindings(all, strip, [&](const Piece& piece, int left) {
      const bool fillsRight = Fills(rule, left + piece.weight);
      if (fillsRight == Fills(rule, left)) return;
      edges[strip].push_back(fillsRight ? Edge{piece.upper, piece.lower} : Edge{piece.lower, piece.upper});
    });
  });
  all.pieces = {};

  std::vector<std::uint32_t> numbers(all.points.size());  // first 1 for a point with edges, then its new number
  std::size_t count = 0;
  for (const std::vector<Edge>& part : edges) {
    count += part.size();
    for (const Edge& edge : part) numbers[edge.start] = 1;
  }
  m_points.reserve(std::size_t(std::ranges::count(numbers, 1u)));
  for (std::size_t i = 0; i < numbers.size(); ++i) {
    const auto [y, x] = all.points[i];
    if (numbers[i]) numbers[i] = std::uint32_t(AppendPoint({double(x) / kGrid, double(y) / kGrid}));
  }
  m_edges.reserve(count);
  for (std::vector<Edge>& part : edges) {
    for (const auto [start, end] : part) m_edges.push_back({numbers[start], numbers[end]});
    part = {};
  }
  return isUsable;
}

}  // namespace Sweep
