// Offsets, and bands along lines: each edge is moved sideways, and the sweep takes away what overlaps.
#include <algorithm>
#include <cmath>
#include <numbers>
#include <span>

#include "core/threads/Parallel.h"
#include "geometry/Lines.h"
#include "pathops/Offset.h"
#include "pathops/SweepPolygons.h"

namespace {

using ClipperLib::IntPoint;
using Polyline = std::vector<Point>;  // steps

constexpr double kMostGrowth = 1e7;          // steps
constexpr std::size_t kWorthThreads = 2000;  // nodes
constexpr double kRounded = 1e-3;  // a corner of 60° is just within the least limit, though its places are rounded

// One side of a line or polygon, and how it turns corners there.
class Side {
 public:
  // Polygons that run the positive way round grow by a distance above 0, and shrink below it.
  Side(const IntGrowth& growth, double distance)
      : m_join(growth.join), m_bevels(growth.isStroke), m_distance(distance), m_reach(std::abs(distance)) {
    const double limit = std::clamp(growth.miterLimit, m_bevels ? 1. : 2., 1000.);
    // A miter is within the limit where 1 and the cosine of the turn are at least that.
    m_leastMiter = 2 / (limit * limit) - kRounded;
    // Arcs have no more than some 400 chords a turn.
    const double apart = std::max(0.25, m_reach * 3e-5);
    m_chord = m_reach > apart ? 2 * std::acos(1 - apart / m_reach) : std::numbers::pi;
  }

  Point Moved(Point at, Point along) const { return at + Point{along.y, -along.x} * m_distance; }

  // Joins two edges that have moved sideways: from the end of the first to the start of the next.
  void AddCorner(Point at, Point arriving, Point leaving, Polyline& out) const {
    const double turn = ZR_Cross(arriving, leaving) * m_distance, ahead = ZR_Dot(arriving, leaving);
    const Point a = Moved(at, arriving), b = Moved(at, leaving);
    if (std::abs(turn) < 1 && ahead > 0) return out.push_back(a);
    if (turn < 0) {  // the moved edges overlap
      out.insert(out.end(), {a, at, b});
      return;
    }
    const double angle = std::atan2(turn / m_reach, ahead);
    if (m_join == OffsetJoin::Round) {
      AddArc(at, a, m_distance > 0 ? angle : -angle, out);
      out.push_back(b);
    } else if (m_join != OffsetJoin::Square && 1 + ahead >= m_leastMiter) {
      out.push_back(a + arriving * (m_reach * std::tan(angle / 2)));
    } else {
      // A square corner is cut off at the distance, that of a stroke from one edge's end to the other's start.
      const double beyond = m_bevels ? 0 : m_reach * std::tan(angle / 4);
      out.insert(out.end(), {a + arriving * beyond, b - leaving * beyond});
    }
  }

  // Joins the two sides of a stroke at the end of its line.
  void AddCap(StrokeCap cap, Point at, Point arriving, Polyline& out) const {
    const Point from = Moved(at, arriving), ahead = arriving * m_reach;
    if (cap == StrokeCap::Round) AddArc(at, from, std::numbers::pi, out);
    if (cap == StrokeCap::Square) out.insert(out.end(), {from + ahead, at + (at - from) + ahead});
  }

 private:
  // Adds an arc's points but the last one.
  void AddArc(Point center, Point start, double angle, Polyline& out) const {
    const double chords = std::max(1., std::round(std::abs(angle) / m_chord)), step = angle / chords;
    const Point from = start - center;
    for (double k = 0; k < chords; ++k) {
      const double cosine = std::cos(k * step), sine = std::sin(k * step);
      out.push_back(center + Point{from.x * cosine - from.y * sine, from.x * sine + from.y * cosine});
    }
  }

  OffsetJoin m_join;
  bool m_bevels;
  double m_distance, m_reach, m_leastMiter, m_chord;
};

// Windings count as Clipper's do, so a ring that runs the positive way round is filled.
void AddRing(const Polyline& ring, Sweep::Shape& shape) {
  const std::size_t first = shape.GetPoints().size(), count = ring.size();
  for (const Point at : ring) shape.AppendPoint(at * (1 / Sweep::Shape::kGrid));
  for (std::size_t i = 0; i < count; ++i) shape.AppendEdge(first + (i + 1) % count, first + i);
}

// What one polygon or line grows to.
class Grower {
 public:
  Grower(const IntPolygon& points, bool closed, const IntGrowth& growth, bool isBand)
      : m_closed(closed),
        m_isBand(isBand),
        m_inwards(!isBand && growth.distance < 0),
        m_cap(isBand && !closed ? growth.cap : StrokeCap::Butt),
        m_reach(std::abs(growth.distance)),
        m_side(growth, isBand ? m_reach : growth.distance),
        m_otherSide(growth, isBand      ? -m_reach
                            : m_inwards ? kOverlap
                                        : -kOverlap) {
    for (const IntPoint at : points) m_points.push_back({double(at.X), double(at.Y)});
    for (std::size_t i = 0; i + !closed < m_points.size(); ++i) {
      const Point way = At(i + 1) - At(i);
      m_along.push_back(way * (1 / ZR_Length(way)));
    }
  }

  // Adds rings for the sweep to unite. A dense outline comes as it is, with bands along its parts, which widen it or
  // are taken away from it.
  void AddTo(Sweep::Shape& grown) const {
    const std::size_t edges = m_along.size();
    if (IsDense()) {
      if (!m_isBand) AddRing(m_points, grown);
      // Bands along parts shorter than that would lie over each other as much as those of single edges do.
      for (std::size_t from = 0, to = 0; from < edges; from = to) {
        for (double length = 0; to < edges && (to - from < kFew || length < 2 * m_reach); ++to) {
          length += ZR_Distance(At(to), At(to + 1));
        }
        const Sweep::Shape band = BandAlong(from, to);
        grown.Append(m_inwards ? ZR_Reversed(band) : band);
      }
    } else if (!m_closed) {
      AddRing(LoopAlong(0, edges), grown);
    } else {
      AddRing(MovedLine(m_side, 0, edges), grown);
      if (!m_isBand) return;
      Polyline inner = MovedLine(m_otherSide, 0, edges);
      std::ranges::reverse(inner);
      AddRing(inner, grown);
    }
  }

 private:
  static constexpr std::size_t kFew = 16;  // edges
  static constexpr double kOverlap = 3;    // steps: what only touches can come apart when it is rounded

  Point At(std::size_t i) const { return m_points[i % m_points.size()]; }

  // A hollow curve of short edges, each of which crosses many others when it has moved far. Bands along parts of such
  // an outline are swept first.
  bool IsDense() const {
    std::size_t count = 0;
    for (std::size_t i = 1; i < m_along.size(); ++i) {
      const double turn = ZR_Cross(m_along[i - 1], m_along[i]) * m_reach;
      const bool overlaps = m_isBand ? std::abs(turn) >= 1 : (m_inwards ? turn : -turn) >= 1;
      count += overlaps && ZR_Distance(At(i), At(i + 1)) < m_reach / 4;
    }
    return count > 8 * kFew;
  }

  // The edges from one number up to another, moved sideways. A part of the outline begins where the one before it ends,
  // and so has the whole corner between them.
  Polyline MovedLine(const Side& side, std::size_t from, std::size_t to) const {
    const bool isPart = !m_closed || to - from < m_along.size(), hasCorner = m_closed || from > 0;
    const auto along = [this](std::size_t i) { return m_along[i % m_along.size()]; };
    const auto before = [&](std::size_t i) { return along(i + m_along.size() - 1); };
    Polyline line;
    if (isPart) line.push_back(side.Moved(At(from), hasCorner ? before(from) : along(from)));
    for (std::size_t i = from + !hasCorner; i < to; ++i) side.AddCorner(At(i), before(i), along(i), line);
    if (isPart) line.push_back(side.Moved(At(to), before(to)));
    return line;
  }

  // A ring around the area that these edges pass over.
  Polyline LoopAlong(std::size_t from, std::size_t to) const {
    Polyline loop = MovedLine(m_side, from, to);
    const Polyline back = MovedLine(m_otherSide, from, to);
    if (to == m_along.size()) m_side.AddCap(m_cap, At(to), m_along.back(), loop);
    loop.insert(loop.end(), back.rbegin(), back.rend());
    if (from == 0) m_side.AddCap(m_cap, At(0), m_along.front() * -1, loop);
    if (m_inwards) std::ranges::reverse(loop);
    return loop;
  }

  Sweep::Shape BandAlong(std::size_t from, std::size_t to) const {
    Sweep::Shape band;
    if (to - from <= kFew) {
      AddRing(LoopAlong(from, to + (m_closed || to < m_along.size())), band);
    } else {
      const std::size_t middle = (from + to) / 2;
      band = BandAlong(from, middle);
      band.Append(BandAlong(middle, to));
    }
    band.SweepFrom(band, Sweep::FillRule::Positive);
    return band;
  }

  bool m_closed, m_isBand, m_inwards;
  StrokeCap m_cap;
  double m_reach;
  Side m_side, m_otherSide;
  Polyline m_points, m_along;
};

// A shape that has just shrunk to nothing may leave a ring as thin as the rounding.
bool IsHair(const IntPolygon& ring) {
  const double length = ClipperBridge::LengthOf(ClipperBridge::AsLines({{ring}}));
  return std::abs(ClipperLib::Area(ring)) < length;  // it is less than two steps wide
}

// Thousands of dots with a large offset: each polygon that is narrower than twice the distance grows over many of its
// neighbours. (Inwards, it is the areas taken away that lie over each other.)
std::vector<std::size_t> FindManySmall(const IntFigure& united, const IntGrowth& growth) {
  constexpr std::size_t kMany = 100;
  std::vector<std::size_t> small;
  // There, polygons also take from the bands of lines, so none is swept apart.
  if (growth.isStroke || (growth.distance < 0 && !united.open.empty())) return small;
  for (std::size_t i = 0; i < united.closed.size(); ++i) {
    const CZR_DoubleRect box = ClipperBridge::BoxOf(united.closed[i]);
    if (std::min(box.Width(), box.Height()) < 2 * std::abs(growth.distance)) small.push_back(i);
  }
  return small.size() < kMany ? std::vector<std::size_t>() : small;
}

}  // namespace

std::optional<IntFigure> ClipperBridge::Grow(const IntFigure& united, const IntGrowth& growth) {
  if (!(std::abs(growth.distance) <= kMostGrowth) || std::isnan(growth.miterLimit)) return std::nullopt;
  if (growth.distance == 0) return growth.isStroke ? IntFigure() : IntFigure{united.closed};
  const std::size_t closed = united.closed.size();
  std::vector<Sweep::Shape> parts(closed + united.open.size());
  const auto growInto = [&](std::size_t i, Sweep::Shape& grown) {
    const bool isClosed = i < closed;
    IntPolygon points = isClosed ? united.closed[i] : united.open[i - closed];
    // Edges as short as the rounding point anywhere, and would make wild corners. But what has no area is dropped with
    // them, and a stroke is seen along that, too.
    if (isClosed && !growth.isStroke) ClipperLib::CleanPolygon(points);
    if (points.size() > 1) Grower(points, isClosed, growth, !isClosed || growth.isStroke).AddTo(grown);
  };
  if (CountPoints(united.closed) + CountPoints(united.open) < kWorthThreads) {
    for (std::size_t i = 0; i < parts.size(); ++i) growInto(i, parts[i]);
  } else {
    ZR_RunInParallel(parts.size(), [&](std::size_t i) { growInto(i, parts[i]); });
  }
  const bool isInwards = growth.distance < 0;
  std::vector<Sweep::Shape> small;
  for (const std::size_t i : FindManySmall(united, growth)) {
    Sweep::Shape part = std::exchange(parts[i], {});
    small.push_back(isInwards ? ZR_Reversed(part) : std::move(part));
  }
  Sweep::Shape all = ZR_JoinNeighbours(small);
  if (isInwards) all = ZR_Reversed(all);
  for (const Sweep::Shape& part : parts) all.Append(part);
  if (!all.SweepFrom(all, Sweep::FillRule::Positive)) return std::nullopt;
  IntFigure grown{ZR_PolygonsOf(all)};
  ClipperLib::CleanPolygons(grown.closed, 0.4);  // drops the nodes at which straight lines were rounded several times
  ZR_DropSpecks(grown.closed, {});
  std::erase_if(grown.closed, IsHair);
  return grown;
}
