/*
 * Divides a long job into windows that overlap by 60, and finds what part of a line belongs to a
 * window. Sections are strips along x in the job's own coordinates, while each mark tile counts
 * from its own corner. The outermost edges are open, so that nothing beyond them is lost.
 */
#include "cutting/devices/CutWindows.h"

#include <cmath>

#include "geometry/Lines.h"

namespace {

constexpr double kOverlap = 30, kShortest = 2 * kOverlap;

// Where the pieces begin, and where the last one ends.
std::vector<long> Divide(long length, double segment) {
  std::vector<long> at{0};
  // A rest of 2 or less gets no piece of its own: 802 in segments of 400 gives 0, 400, 802.
  while (segment >= kShortest && segment * double(at.size()) < double(length - 2))
    at.push_back(std::lround(segment * double(at.size())));
  at.push_back(length);
  return at;
}

}  // namespace

std::vector<CZR_DoubleRect> ZR_MakeSections(double from, double to, double length) {
  if (!(length >= kShortest) || to - from <= length) return {MarkTile().window};
  std::vector<CZR_DoubleRect> sections;
  from = std::floor(from);
  // From 0 to 1000 by 400, sections begin at 0, 400 and 800. A rest of up to 30 starts none, as
  // the last window reaches over it.
  for (length = std::round(length); from + kOverlap < to; from += length) {
    sections.push_back({from - kOverlap, -kOpen, from + length + kOverlap, kOpen});
  }
  sections.front().left = -kOpen;
  sections.back().right = kOpen;
  return sections;
}

// What lies beyond the marks belongs to the tile beside it. Between two, the overlap is all the first one's: the other
// must not count below its own mark.
std::vector<MarkTile> ZR_MakeMarkTiles(Steps distances, Point segment) {
  const std::vector<long> xs = Divide(distances.x, segment.x), ys = Divide(distances.y, segment.y);
  const auto end = [](const std::vector<long>& ats, std::size_t i) {
    return i + 2 == ats.size() ? kOpen : double(ats[i + 1] - ats[i]) + 2 * kOverlap;
  };
  std::vector<MarkTile> tiles;
  for (std::size_t row = 0; row + 1 < xs.size(); ++row) {
    for (std::size_t column = 0; column + 1 < ys.size(); ++column) {
      const Steps corner{xs[row], ys[column]}, size = Steps{xs[row + 1], ys[column + 1]} - corner;
      const bool endsRow = column + 2 == ys.size();
      // The last member leads from this corner to the next tile's: along the row, or back to its
      // first column and one row on.
      tiles.push_back({{row == 0 ? -kOpen : 0, column == 0 ? -kOpen : 0, end(xs, row), end(ys, column)},
                       corner,
                       size,
                       endsRow ? Steps{size.x, -corner.y} : Steps{0, size.y}});
    }
  }
  return tiles;
}

bool ZR_IsCutBefore(Point from, Point to, const CZR_DoubleRect& window) {
  const auto isShared = [](double one, double other, double edge) {
    // An open edge has no neighbour before it. Otherwise the first 60 past the edge also lie in
    // the window before.
    return edge > -kOpen / 2 && std::min(one, other) >= edge && std::max(one, other) <= edge + 2 * kOverlap;
  };
  return ZR_Distance(from, to) > 2 * kOverlap &&
         (isShared(from.x, to.x, window.left) || isShared(from.y, to.y, window.top));
}

std::optional<std::pair<Point, Point>> ZR_ClipSegment(Point from, Point to, const CZR_DoubleRect& window) {
  double enters = 0, leaves = 1;
  const auto clip = [&](double start, double run, double least, double most) {
    // A line that runs along the other axis would divide by zero here; it is inside or outside as
    // a whole.
    if (run == 0) return start >= least && start <= most;
    const double one = (least - start) / run, other = (most - start) / run;
    enters = std::max(enters, std::min(one, other));
    leaves = std::min(leaves, std::max(one, other));
    // A line that merely touches an edge with its end has no length inside, and is dropped.
    return enters < leaves;
  };
  if (!clip(from.x, to.x - from.x, window.left, window.right)) return std::nullopt;
  if (!clip(from.y, to.y - from.y, window.top, window.bottom)) return std::nullopt;
  return std::pair(ZR_Lerp(from, to, enters), ZR_Lerp(from, to, leaves));
}
