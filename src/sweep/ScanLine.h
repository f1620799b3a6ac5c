// A line goes down over pieces that do not cross, and tells what lies between them.
#pragma once

#include <algorithm>
#include <iterator>
#include <set>

#include "core/threads/Stopping.h"
#include "sweep/Snapping.h"

namespace Sweep {

constexpr bool IsLeftOf(const GridLine& a, const GridLine& b) {  // they cross one row, but not each other
  if (a.from == b.from) return b.SideOf(a.to) > 0;
  return a.from > b.from ? b.SideOf(a.from) > 0 : a.SideOf(b.from) < 0;
}

// A piece that the line crosses now, and what lies to its right.
template <class State>
struct Crossed {
  GridLine line;
  std::uint32_t lower;
  mutable State right{};

  friend bool operator<(const Crossed& a, const Crossed& b) { return IsLeftOf(a.line, b.line); }
};

// The pieces that come into a strip, whose first point this is, from above.
inline std::vector<Piece> ListEntering(const Arrangement& all, std::size_t first) {
  std::vector<Piece> entering;
  for (const Piece& piece : all.acrossStrips) {
    if (piece.upper < first && piece.lower >= first) entering.push_back(piece);
  }
  return entering;
}

// Goes over one strip. `pass(left, pieces)` gives the state to the right of pieces that lie on one another. Of those
// that begin in the strip, `visit(piece, left, right)` then gets one.
template <class State, class Pass, class Visit>
void GoDown(const Arrangement& all, std::size_t strip, Pass pass, Visit visit) {
  const bool isLast = strip + 1 == all.strips.size();
  const std::size_t first = all.strips[strip], end = isLast ? all.points.size() : all.strips[strip + 1];
  const auto lineOf = [&all](const Piece& piece) { return GridLine{all.points[piece.upper], all.points[piece.lower]}; };
  std::set<Crossed<State>> sweepLine;
  std::vector ending(end - first, sweepLine.end());  // one of those at each point
  std::vector<Piece> here = ListEntering(all, first);
  const auto insertHere = [&](auto place, auto use) {
    std::ranges::sort(here, IsLeftOf, lineOf);
    const State none{};
    for (auto from = here.begin(), to = from; from != here.end(); from = to) {
      to = std::find_if(from, here.end(), [from](const Piece& piece) {
        return piece.upper != from->upper || piece.lower != from->lower;
      });
      const auto added = sweepLine.insert(place, {lineOf(*from), from->lower});
      const State& left = added == sweepLine.begin() ? none : std::prev(added)->right;
      added->right = pass(left, std::span(from, to));
      if (from->lower < end) ending[from->lower - first] = added;
      use(*from, left, added->right);
    }
  };
  insertHere(sweepLine.end(), [](auto&&...) {});

  auto piece = std::ranges::lower_bound(all.pieces, first, {}, &Piece::upper);
  for (std::size_t point = first; point < end; ++point) {
    if (point % 256 == 0) ZR_StopIfAsked();
    // The pieces that end here lie side by side: from the one that is known, back to the leftmost, and then all go.
    auto place = ending[point - first];
    while (place != sweepLine.end() && place != sweepLine.begin() && std::prev(place)->lower == point) --place;
    while (place != sweepLine.end() && place->lower == point) place = sweepLine.erase(place);
    here.clear();
    for (; piece != all.pieces.end() && piece->upper == point; ++piece) here.push_back(*piece);
    insertHere(place, visit);
  }
}

}  // namespace Sweep
