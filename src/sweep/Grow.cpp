// The edges of a clean polygon, moved sideways and joined at its corners.
#include <algorithm>

#include "geometry/Lines.h"
#include "sweep/Shape.h"

namespace Sweep {
namespace {

Point Outwards(Point direction) { return {-direction.y, direction.x}; }

Point Normalised(Point vector) {
  const double length = ZR_Length(vector);
  return length > 0.01 ? vector * (1 / length) : vector;
}

// Adds the points of a quadratic curve between its ends. A part is straight enough when the triangle of its ends and
// its control is below 2.5 square units, so that small arcs get few points.
void AddArc(Path::Polyline& chain, Point start, Point control, Point end, int halvings = 8) {
  if (halvings == 0 || std::abs(ZR_Cross(start - control, end - control)) < 5) return;
  const Point middle = (start + control * 2 + end) * 0.25;
  AddArc(chain, start, ZR_MidPoint(start, control), middle, halvings - 1);
  chain.push_back(middle);
  AddArc(chain, middle, ZR_MidPoint(control, end), end, halvings - 1);
}

// Joins two edges that have moved sideways: gives the points from the end of the first (a) to the start of the next
// (b).
Path::Polyline BuildCorner(Point at, Point arriving, Point leaving, Join join, double distance, double miterLimit) {
  const Point a = at + Outwards(arriving) * distance, b = at + Outwards(leaving) * distance;
  const double turn = ZR_Cross(arriving, leaving), ahead = ZR_Dot(arriving, leaving);
  const bool isStraight = std::abs(turn) < 0.0001;  // on, or back, as at the end of a spike
  if (isStraight) return ahead > 0.9999 ? Path::Polyline{a} : Path::Polyline{a, b};
  if (turn * distance > 0) return {a, at, b};  // the moved edges overlap, which the sweep takes away
  if (join == Join::Bevel) return {a, b};

  const double reach = std::abs(distance);
  const Point between = (arriving + leaving) * (1 / ZR_Length(arriving + leaving));
  const Point outwards = Outwards(between) * (distance / reach);
  const double cosine = ZR_Dot(between, leaving);  // of half the turn
  const Point tip = at + outwards * (reach / cosine);
  // The point between an end and the tip that is `length` far out from the corner. The end is reach * cosine far out,
  // and the tip reach / cosine.
  const auto cut = [&](Point from, double length) {
    return ZR_Lerp(from, tip, (length - reach * cosine) / (reach / cosine - reach * cosine));
  };
  if (join == Join::Miter) {
    const double length = std::max(miterLimit, reach * cosine);
    return length >= reach / cosine ? Path::Polyline{a, tip, b} : Path::Polyline{a, cut(a, length), cut(b, length), b};
  }
  Path::Polyline chain{a};
  if (ahead >= 0) {
    AddArc(chain, a, tip, b);
  } else {  // around a sharp corner, one arc would reach out too far
    const Point middle = at + outwards * reach;
    AddArc(chain, a, cut(a, reach), middle);
    chain.push_back(middle);
    AddArc(chain, middle, cut(b, reach), b);
  }
  chain.push_back(b);
  return chain;
}

}  // namespace

bool Shape::BuildOffset(const Shape& source, Join join, double distance, double miterLimit) {
  if (distance == 0) {
    *this = source;
    return true;
  }
  if (!source.m_isClean) {
    *this = {};
    return false;
  }
  // Where areas touch at a point, corners are built on the side to which the edges move: outwards, the empty one.
  const std::vector<std::uint32_t> successors = source.FindSuccessors(distance < 0);
  Shape grown;
  struct Moved {  // the points of an edge
    std::size_t start, end;
  };
  std::vector<Moved> moved(successors.size());
  for (std::size_t edge = 0; edge < successors.size(); ++edge) {
    const std::size_t next = successors[edge];
    moved[edge].end = moved[next].start = grown.m_points.size();  // the corner's first point, which comes now
    for (const Point at : BuildCorner(source.m_points[source.m_edges[edge].end], Normalised(source.VectorOf(edge)),
                                      Normalised(source.VectorOf(next)), join, distance, miterLimit)) {
      const std::size_t point = grown.AppendPoint(at);
      grown.AppendEdge(moved[next].start, point);
      moved[next].start = point;  // the next edge begins where its corner ends
    }
  }
  for (const auto [start, end] : moved) grown.AppendEdge(start, end);
  *this = std::move(grown);
  return true;
}

}  // namespace Sweep
