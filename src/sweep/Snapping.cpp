#include "sweep/Snapping.h"

#include <algorithm>
#include <cstdlib>
#include <span>

#include "core/threads/Parallel.h"
#include "core/threads/Stopping.h"
#include "sweep/BoxTree.h"
#include "sweep/Collect.h"
#include "sweep/PassedPoints.h"
#include "sweep/Strips.h"

namespace Sweep {
namespace {

// Whether two points, of which SideOf has given these, lie on different sides of a line, and neither on it.
bool Separates(std::int64_t a, std::int64_t b) { return (a < 0 && b > 0) || (a > 0 && b < 0); }

// factor * numerator / denominator, rounded. Halves go up, so that a point's square has its upper and left sides.
template <class Number>
std::int32_t RoundedAs(Number factor, Number numerator, Number denominator) {
  const Number twice = 2 * factor * numerator + denominator, by = 2 * denominator;
  return std::int32_t(twice / by - (twice % by < 0));
}

std::int32_t Rounded(std::int32_t factor, std::int64_t numerator, std::int64_t denominator) {
  __extension__ using Wide = __int128;
  constexpr std::int64_t kShort = std::int64_t(1) << 30;  // most lines are, and divided faster
  if (denominator < 0) {
    numerator = -numerator;
    denominator = -denominator;
  }
  return std::abs(numerator) < kShort && std::abs(factor) < kShort && denominator < kShort
             ? RoundedAs<std::int64_t>(factor, numerator, denominator)
             : RoundedAs<Wide>(factor, numerator, denominator);
}

constexpr auto PlaceOf = [](const Piece& piece) { return std::uint64_t(piece.upper) << 32 | piece.lower; };

// A piece leads from the upper point to the lower one.
Piece MakePiece(std::uint32_t from, std::uint32_t to, int weight, Directions directions) {
  return from < to ? Piece{from, to, weight} : Piece{to, from, directions == Directions::Count ? -weight : weight};
}

void MergeDuplicates(std::vector<Piece>& pieces, Directions directions) {
  std::ranges::sort(pieces, {}, PlaceOf);
  if (directions == Directions::Numbered) return;
  std::size_t count = 0;
  for (const Piece& piece : pieces) {
    if (count > 0 && PlaceOf(pieces[count - 1]) == PlaceOf(piece)) {
      pieces[count - 1].weight += piece.weight;
    } else {
      pieces[count++] = piece;
    }
  }
  pieces.resize(count);
  std::erase_if(pieces, [](const Piece& piece) { return piece.weight == 0; });
}

// Gives the points of a strip, for which isOwn(point) is true: the ends of lines, and their crossings.
template <class IsOwn>
std::vector<GridPoint> FindPoints(std::span<const GridLine> lines, const BoxTree& tree, IsOwn isOwn) {
  const auto find = [&](std::size_t place, std::vector<GridPoint>& points, Neighbours& near) {
    const std::uint32_t i = tree.NumberAt(place);
    const GridLine& line = lines[i];
    if (isOwn(line.from)) points.push_back(line.from);
    ZR_StopIfAsked();
    for (const std::uint32_t other : near.Find(tree, tree, place, line)) {
      if (other >= i) continue;  // each pair is looked at once
      if (!Separates(line.SideOf(lines[other].from), line.SideOf(lines[other].to))) continue;
      const std::int64_t before = lines[other].SideOf(line.from), after = lines[other].SideOf(line.to);
      if (!Separates(before, after)) continue;
      // The crossing is before / (before - after) of the line's way from its start.
      const auto [dy, dx] = line.to - line.from;
      const GridPoint crossing{line.from.y + Rounded(dy, before, before - after),
                               line.from.x + Rounded(dx, before, before - after)};
      if (isOwn(crossing)) points.push_back(crossing);
    }
  };
  std::vector<GridPoint> points = CollectFrom<GridPoint, Neighbours>(lines.size(), find);
  std::ranges::sort(points);
  points.erase(std::unique(points.begin(), points.end()), points.end());
  return points;
}

// What a strip knows of a line that goes on in other strips: the first and the last point that it passes in this one.
struct Passage {
  std::uint32_t line, first, last;
  int weight;
};

struct Found {  // in a strip; points are numbered from its first one
  std::vector<GridPoint> points{};
  std::vector<Piece> pieces{};  // that begin and end in the strip
  std::vector<Passage> passages{};
};

// The lines of a strip. Copies that lie on one another are one line with a weight, or each would be compared with all
// others.
struct OwnLines {
  OwnLines(std::span<const GridLine> all, std::span<const std::uint32_t> from, Directions directions) {
    std::vector<std::pair<GridLine, std::uint32_t>> sorted;
    sorted.reserve(from.size());
    for (const std::uint32_t number : from) sorted.emplace_back(all[number], number);
    std::ranges::sort(sorted);
    lines.reserve(from.size());
    numbers.reserve(from.size());
    weights.reserve(from.size());
    for (const auto& [line, number] : sorted) {
      if (!lines.empty() && lines.back() == line) {
        ++weights.back();
      } else {
        lines.push_back(line);
        numbers.push_back(number);
        weights.push_back(directions == Directions::Numbered ? int(number) : 1);
      }
    }
  }

  std::vector<GridLine> lines{};
  std::vector<std::uint32_t> numbers{};  // the number of each line's first copy
  std::vector<int> weights{};
};

// Finds the points in a strip, and divides its lines at all points that they pass.
Found SnapStrip(std::span<const GridLine> all, const Strips& strips, std::size_t strip, Directions directions) {
  const OwnLines own(all, strips.GetNumbers(strip), directions);
  const std::vector<GridLine>& lines = own.lines;
  const auto isOwn = [&](GridPoint at) { return strips.Has(strip, at.y); };

  const BoxTree tree(lines);
  Found found{FindPoints(lines, tree, isOwn)};
  const PassedPoints points(found.points, lines);
  struct Memory {  // used again for each line
    Neighbours near{};
    std::vector<std::uint32_t> passed{};
  };
  const auto bend = [&](std::size_t place, std::vector<Piece>& pieces, Memory& memory) {
    ZR_StopIfAsked();
    const std::uint32_t i = tree.NumberAt(place);
    auto& [near, passed] = memory;
    points.Find(tree, place, lines[i], near, passed);
    for (std::size_t k = 1; k < passed.size(); ++k) {
      pieces.push_back(MakePiece(passed[k - 1], passed[k], own.weights[i], directions));
    }
  };
  found.pieces = CollectFrom<Piece, Memory>(lines.size(), bend);
  MergeDuplicates(found.pieces, directions);
  auto [near, passed] = Memory();  // now the lines that go on in other strips
  for (std::size_t place = 0; place < lines.size(); ++place) {
    const std::uint32_t i = tree.NumberAt(place);
    if (isOwn(lines[i].from) && isOwn(lines[i].to)) continue;
    points.Find(tree, place, lines[i], near, passed);
    if (!passed.empty()) found.passages.push_back({own.numbers[i], passed.front(), passed.back(), own.weights[i]});
  }
  return found;
}

// Joins the parts of lines that go on in other strips: gives the pieces from the last point in one strip to the first
// point in the next.
std::vector<Piece> JoinStrips(std::span<const GridLine> lines, std::span<const Found> found,
                              std::span<const std::uint32_t> firsts, Directions directions) {
  constexpr std::uint32_t kNone = -1;
  std::vector<Piece> pieces;
  std::vector<std::uint32_t> above(found.size() > 1 ? lines.size() : 0, kNone);  // each line's last point so far
  for (std::size_t strip = 0; strip < found.size(); ++strip) {
    for (auto [line, upper, lower, weight] : found[strip].passages) {
      const bool runsDown = lines[line].from < lines[line].to;
      if (!runsDown) std::swap(upper, lower);
      const std::uint32_t from = std::exchange(above[line], firsts[strip] + lower);
      if (from != kNone)
        pieces.push_back({from, firsts[strip] + upper, runsDown || directions != Directions::Count ? weight : -weight});
    }
  }
  MergeDuplicates(pieces, directions);
  return pieces;
}

// Whether the lines are one loop that runs once around its middle: then none crosses another, or an end. That is seen
// in a moment, and holds for dots, tiles and hearts, of which there may be thousands. All lines of such a loop have the
// middle on the same side, and two of them pass its row.
bool IsRound(std::span<const GridLine> lines) {
  if (lines.empty()) return false;
  GridPoint first = lines[0].from, last = first;
  for (const auto& [from, to] : lines) {
    first = {std::min(first.y, from.y), std::min(first.x, from.x)};
    last = {std::max(last.y, from.y), std::max(last.x, from.x)};
  }
  const GridPoint middle{(first.y + last.y) / 2, (first.x + last.x) / 2};
  const bool isLeft = lines[0].SideOf(middle) > 0;
  const bool runsOn = lines[0].to == lines[1 % lines.size()].from;  // else the lines come in the loop's reverse order
  int passes = 0;                                                   // of the row of the middle
  for (std::size_t i = 0; i < lines.size(); ++i) {
    const GridLine &line = lines[i], &next = lines[(i + 1) % lines.size()];
    const std::int64_t side = line.SideOf(middle);
    if (side == 0 || (side > 0) != isLeft || (runsOn ? line.to != next.from : line.from != next.to)) return false;
    passes += (line.from.y < middle.y) != (line.to.y < middle.y);
  }
  return passes == 2;
}

// Such a loop needs no search: its lines are the pieces.
Arrangement ArrangeRound(std::span<const GridLine> lines, Directions directions) {
  Arrangement result{.strips = {0}};
  for (const GridLine& line : lines) result.points.push_back(line.from);
  std::ranges::sort(result.points);
  const auto numberOf = [&points = result.points](GridPoint at) {
    return std::uint32_t(std::ranges::lower_bound(points, at) - points.begin());
  };
  for (const auto& [from, to] : lines) result.pieces.push_back(MakePiece(numberOf(from), numberOf(to), 1, directions));
  std::ranges::sort(result.pieces, {}, PlaceOf);
  return result;
}

}  // namespace

Arrangement Snap(std::vector<GridLine> lines, Directions directions) {
  if (directions != Directions::Numbered && IsRound(lines)) return ArrangeRound(lines, directions);
  std::vector<Found> found;
  {
    const Strips strips(lines);
    found.resize(strips.GetCount());
    ZR_RunInParallel(found.size(),
                     [&](std::size_t strip) { found[strip] = SnapStrip(lines, strips, strip, directions); });
  }
  Arrangement result;
  std::size_t points = 0, pieces = 0;
  for (const Found& each : found) {
    result.strips.push_back(std::uint32_t(points));
    points += each.points.size();
    pieces += each.pieces.size();
  }
  result.acrossStrips = JoinStrips(lines, found, result.strips, directions);
  lines = {};  // as with the strips below: there may be millions, and nobody needs them any more

  // Put the strips together: their points get new numbers, and the pieces that leave a strip stand among its own.
  result.points.reserve(points);
  result.pieces.reserve(pieces + result.acrossStrips.size());
  auto across = result.acrossStrips.begin();
  for (Found& each : found) {
    const auto first = std::uint32_t(result.points.size());
    result.points.insert(result.points.end(), each.points.begin(), each.points.end());
    const auto last = std::find_if(across, result.acrossStrips.end(),
                                   [&](const Piece& piece) { return piece.upper >= result.points.size(); });
    for (Piece& piece : each.pieces) {
      piece.upper += first;
      piece.lower += first;
    }
    std::ranges::merge(each.pieces, std::span(across, last), std::back_inserter(result.pieces), {}, PlaceOf, PlaceOf);
    across = last;
    each = {};
  }
  return result;
}

}  // namespace Sweep
