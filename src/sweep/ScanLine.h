// A level line goes down over pieces that do not cross, and tells what lies between them: a winding number, or a pile
// of areas. That is the state; it changes from piece to piece, from left to right.
#pragma once

#include <algorithm>
#include <iterator>
#include <set>

#include "core/threads/Stopping.h"
#include "sweep/Snapping.h"

namespace Sweep {

// Both run down and cross one row, but not each other. So the one that begins lower begins beside the other one.
constexpr bool IsLeftOf(const GridLine& a, const GridLine& b) {
  if (a.from == b.from) return b.SideOf(a.to) > 0;
  return a.from > b.from ? b.SideOf(a.from) > 0 : a.SideOf(b.from) < 0;
}

// A piece that the level line crosses now, and what lies to its right.
template <class State>
struct Crossed {
  GridLine line;
  std::uint32_t lower;    // the number of the point where it ends
  mutable State right{};  // no part of the order in which a set keeps these

  friend bool operator<(const Crossed& a, const Crossed& b) { return IsLeftOf(a.line, b.line); }
};

// The pieces that come from the strips above into the one that begins with this point.
inline std::vector<Piece> ListEntering(const Arrangement& all, std::size_t first) {
  std::vector<Piece> entering;
  for (const Piece& piece : all.acrossStrips) {
    if (piece.upper < first && piece.lower >= first) entering.push_back(piece);
  }
  return entering;
}

// Goes over one strip, from point to point: pieces that end there go, and those that begin there come in their place.
// For pieces that lie on one another, `pass(left, pieces)` gives the state to their right from the one to their left.
// If they begin in this strip, visit(piece, left, right) is called after that with one of them.
template <class State, class Pass, class Visit>
void GoDown(const Arrangement& all, std::size_t strip, Pass pass, Visit visit) {
  const bool isLast = strip + 1 == all.strips.size();
  const std::size_t first = all.strips[strip], end = isLast ? all.points.size() : all.strips[strip + 1];
  const auto lineOf = [&all](const Piece& piece) { return GridLine{all.points[piece.upper], all.points[piece.lower]}; };
  std::set<Crossed<State>> sweepLine;                // from left to right
  std::vector ending(end - first, sweepLine.end());  // for each point, one of the pieces that end there
  std::vector<Piece> here = ListEntering(all, first);
  const auto insertHere = [&](auto place, auto use) {  // the set looks at the place first, which saves a search
    std::ranges::sort(here, IsLeftOf, lineOf);
    const State none{};
    for (auto from = here.begin(), to = from; from != here.end(); from = to) {
      to = std::find_if(from, here.end(), [from](const Piece& piece) {  // those up to there lie on one another
        return piece.upper != from->upper || piece.lower != from->lower;
      });
      const auto added = sweepLine.insert(place, {lineOf(*from), from->lower});
      const State& left = added == sweepLine.begin() ? none : std::prev(added)->right;
      added->right = pass(left, std::span(from, to));
      if (from->lower < end) ending[from->lower - first] = added;
      use(*from, left, added->right);
    }
  };
  insertHere(sweepLine.end(), [](auto&&...) {});  // the strip where they begin visits them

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
