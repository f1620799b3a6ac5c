#include <algorithm>
#include <cmath>

#include "core/threads/Parallel.h"
#include "sweep/ScanLine.h"
#include "sweep/Shape.h"

namespace Sweep {
namespace {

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
  const bool isUsable = source.IsBalanced() && IsInReach(source);  // if not, this becomes empty: it sweeps no lines
  std::vector<GridLine> lines = isUsable ? source.GetGridLines() : std::vector<GridLine>();
  *this = {};
  Arrangement all = Snap(std::move(lines));
  std::vector<std::vector<Edge>> edges(all.strips.size());
  ZR_RunInParallel(edges.size(), [&](std::size_t strip) {
    // Equal pieces were made one, whose weight is the change of the winding.
    const auto pass = [](int left, std::span<const Piece> pieces) { return left + pieces[0].weight; };
    GoDown<int>(all, strip, pass, [&](const Piece& piece, int left, int right) {
      if (Fills(rule, left) == Fills(rule, right)) return;
      edges[strip].push_back(Fills(rule, right) ? Edge{piece.upper, piece.lower} : Edge{piece.lower, piece.upper});
    });
  });
  all.pieces = {};

  // Points without edges are left out, and the others numbered anew.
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
