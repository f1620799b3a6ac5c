#include "sweep/Snapping.h"

#include <algorithm>
#include <cstdlib>

#include "core/threads/Parallel.h"
#include "sweep/BoxTree.h"

namespace Sweep {
namespace {

__extension__ using Wide = __int128;

bool Separates(std::int64_t a, std::int64_t b) { return (a < 0 && b > 0) || (a > 0 && b < 0); }

// Halves go up, so a point's square has its upper and left sides.
std::int64_t Rounded(Wide numerator, Wide denominator) {
  if (denominator < 0) numerator = -numerator, denominator = -denominator;
  const Wide twice = 2 * numerator + denominator;
  return std::int64_t(twice / (2 * denominator) - (twice % (2 * denominator) < 0));
}

// Calls find(i, what it finds, working memory) for all lines, and gives what was found in their order.
template <class Found, class Find>
std::vector<Found> FindForEach(std::size_t lines, Find find) {
  constexpr std::size_t kAtOnce = 4096;
  std::vector<std::vector<Found>> parts((lines + kAtOnce - 1) / kAtOnce);
  ZR_RunInParallel(parts.size(), [&](std::size_t part) {
    std::vector<std::uint32_t> memory;
    for (std::size_t i = part * kAtOnce; i < std::min(lines, (part + 1) * kAtOnce); ++i) find(i, parts[part], memory);
  });
  if (parts.size() == 1) return std::move(parts[0]);
  std::size_t count = 0;
  for (const auto& part : parts) count += part.size();
  std::vector<Found> all;
  all.reserve(count);
  for (auto& part : parts) {
    all.insert(all.end(), part.begin(), part.end());
    part = {};
  }
  return all;
}

// The ends, and the crossings.
std::vector<GridPoint> FindPoints(std::span<const GridLine> lines) {
  const BoxTree tree(lines);
  const auto find = [&](std::size_t i, std::vector<GridPoint>& points, std::vector<std::uint32_t>& near) {
    const GridLine& line = lines[i];
    points.push_back(line.from);
    tree.FindNear(line, near);
    for (const std::uint32_t other : near) {
      if (other >= i || !Separates(line.SideOf(lines[other].from), line.SideOf(lines[other].to))) continue;
      const std::int64_t before = lines[other].SideOf(line.from), after = lines[other].SideOf(line.to);
      if (!Separates(before, after)) continue;
      const auto [dy, dx] = line.to - line.from;
      points.push_back({line.from.y + Rounded(Wide(dy) * before, before - after),
                        line.from.x + Rounded(Wide(dx) * before, before - after)});
    }
  };
  std::vector<GridPoint> points = FindForEach<GridPoint>(lines.size(), find);
  std::ranges::sort(points);
  points.erase(std::unique(points.begin(), points.end()), points.end());
  return points;
}

// Through the square of a point within its box. Of the corners, only the upper left one belongs to the square.
bool Passes(const GridLine& line, GridPoint at) {
  const auto [dy, dx] = line.to - line.from;
  const std::int64_t away = 2 * line.SideOf(at), reach = std::abs(dx) + std::abs(dy);
  return std::abs(away) < reach || (std::abs(away) == reach && away == dx - dy);
}

void MergeDuplicates(std::vector<Piece>& pieces) {
  std::ranges::sort(pieces, {}, [](const Piece& piece) { return std::uint64_t(piece.upper) << 32 | piece.lower; });
  std::size_t count = 0;
  for (const Piece& piece : pieces) {
    if (count > 0 && pieces[count - 1].upper == piece.upper && pieces[count - 1].lower == piece.lower) {
      pieces[count - 1].weight += piece.weight;
    } else {
      pieces[count++] = piece;
    }
  }
  pieces.resize(count);
  std::erase_if(pieces, [](const Piece& piece) { return piece.weight == 0; });
}

}  // namespace

Arrangement Snap(std::span<const GridLine> lines) {
  Arrangement result{FindPoints(lines)};
  const std::vector<GridPoint>& points = result.points;
  std::vector<GridLine> dots;
  dots.reserve(points.size());
  for (const GridPoint at : points) dots.push_back({at, at});
  const BoxTree tree(dots);

  const auto bend = [&](std::size_t i, std::vector<Piece>& pieces, std::vector<std::uint32_t>& passed) {
    const GridLine& line = lines[i];
    tree.FindNear(line, passed);
    std::erase_if(passed, [&](std::uint32_t point) { return !Passes(line, points[point]); });
    const GridPoint way = line.to - line.from;
    std::ranges::sort(passed, {},
                      [&](std::uint32_t point) { return points[point].x * way.x + points[point].y * way.y; });
    for (std::size_t k = 1; k < passed.size(); ++k) {
      const std::uint32_t from = passed[k - 1], to = passed[k];
      pieces.push_back(from < to ? Piece{from, to, 1} : Piece{to, from, -1});
    }
  };
  result.pieces = FindForEach<Piece>(lines.size(), bend);
  MergeDuplicates(result.pieces);
  return result;
}

}  // namespace Sweep
