// The Minkowski sum of the fixed polygon and the mirrored moving one. Each edge of one slides along those corners of
// the other that turn through its direction; these edges form loops, which wind around just the sum.
#include "pathops/nest/NoFit.h"

#include <algorithm>

namespace {

using ClipperLib::cInt;
using ClipperLib::IntPoint;

cInt Cross(IntPoint a, IntPoint b) { return a.X * b.Y - a.Y * b.X; }

std::vector<IntPoint> EdgesOf(const IntPolygon& polygon) {
  std::vector<IntPoint> edges;
  for (std::size_t i = 0; i < polygon.size(); ++i) {
    const IntPoint from = polygon[i], to = polygon[(i + 1) % polygon.size()];
    edges.emplace_back(to.X - from.X, to.Y - from.Y);
  }
  return edges;
}

// An edge of a loop. Its ends are pairs of corners, one of each polygon, whose sum is a point. ZR_NoFitPolygon numbers
// these pairs.
struct Link {
  std::size_t from, to;
  bool isUsed = false;
};

// Calls add(corner, edge, forwards) for each edge that slides along a corner; backwards where the corner is hollow.
// Of parallel edges, those of one polygon count as turned a little further: `tie` says whose.
template <class Add>
void FindSliding(const std::vector<IntPoint>& around, const std::vector<IntPoint>& sliding, bool tie, Add add) {
  const auto isBeyond = [tie](IntPoint own, IntPoint other) {
    const cInt cross = Cross(own, other);
    return cross != 0 ? cross > 0 : (own.X * other.X + own.Y * other.Y > 0) == tie;
  };
  for (std::size_t edge = 0; edge < sliding.size(); ++edge) {
    IntPoint arriving = around.back();
    bool wasBeyond = isBeyond(arriving, sliding[edge]);
    for (std::size_t corner = 0; corner < around.size(); arriving = around[corner++]) {
      const bool beyond = isBeyond(around[corner], sliding[edge]);
      if (beyond != wasBeyond && wasBeyond == (Cross(arriving, around[corner]) >= 0)) add(corner, edge, wasBeyond);
      wasBeyond = beyond;
    }
  }
}

}  // namespace

IntPolygon ZR_NoFitPolygon(const IntPolygon& fixed, const IntPolygon& moving) {
  if (fixed.size() < 3 || moving.size() < 3) return {};
  IntPolygon mirrored;
  for (const IntPoint at : moving) mirrored.emplace_back(-at.X, -at.Y);
  const std::vector<IntPoint> a = EdgesOf(fixed), b = EdgesOf(mirrored);

  std::vector<Link> links;
  bool isConvex = true;
  const auto add = [&](std::size_t from, std::size_t to, bool forwards) {
    links.push_back(forwards ? Link{from, to} : Link{to, from});
    isConvex &= forwards;
  };
  // The number of the pair of corner i of the fixed polygon and corner j of the mirrored one.
  const auto pair = [&](std::size_t i, std::size_t j) { return i % a.size() * b.size() + j % b.size(); };
  FindSliding(a, b, true, [&](auto i, auto j, bool forwards) { add(pair(i, j), pair(i, j + 1), forwards); });
  FindSliding(b, a, false, [&](auto j, auto i, bool forwards) { add(pair(i, j), pair(i + 1, j), forwards); });
  std::ranges::sort(links, {}, &Link::from);

  // Each loop goes on from link to link until no unused one is left where it has come to.
  IntPolygons loops;
  for (auto first = links.begin(); first != links.end(); ++first) {
    if (first->isUsed) continue;
    IntPolygon& loop = loops.emplace_back();
    for (auto link = first; link != links.end();) {
      const IntPoint p = fixed[link->from / b.size()], q = mirrored[link->from % b.size()];
      loop.emplace_back(p.X + q.X, p.Y + q.Y);
      link->isUsed = true;
      const auto next = std::ranges::equal_range(links, link->to, {}, &Link::from);
      link = std::ranges::find(next, false, &Link::isUsed);
      if (link == next.end()) break;
    }
  }
  if (isConvex && loops.size() == 1) return loops.front();
  const auto sum = ClipperBridge::Clip(loops, {}, BoolOp::Union, ClipperBridge::Filled::NonZero);
  return sum ? ClipperBridge::Largest(*sum) : IntPolygon{};
}
