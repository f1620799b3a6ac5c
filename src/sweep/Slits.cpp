#include "sweep/Slits.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <optional>

#include "geometry/BoxTree.h"
#include "geometry/Boxes.h"
#include "geometry/Lines.h"
#include "sweep/BoxTree.h"
#include "sweep/Collect.h"
#include "sweep/Strips.h"

namespace Sweep {
namespace {

constexpr double kMostTurn = 0.2;  // between the sides of a slit: a corner is none
constexpr double kOverlap = 3;     // how far a patch reaches into what it joins

Point ToPoint(GridPoint at) { return {double(at.x), double(at.y)}; }

// An edge with the filled side on its right as it runs downwards.
struct Side {
  explicit Side(const GridLine& line)
      : from(ToPoint(line.from)),
        to(ToPoint(line.to)),
        length(ZR_Distance(from, to)),
        along((to - from) * (1 / length)),
        outwards{-along.y, along.x} {}

  double PlaceOf(Point at) const { return ZR_Dot(at - from, along); }  // how far along the edge a point lies beside it
  Point FootOf(Point at) const { return from + along * PlaceOf(at); }  // the nearest point of the edge's line

  Point from, to;
  double length;
  Point along, outwards;
};

// A line across a slit, from one edge to the other.
struct Rung {
  Point a, b, way;  // the way from a to b, of length 1

  double GetWidth() const { return ZR_Dot(b - a, way); }
};

struct Slit {
  std::uint32_t a, b;  // edges
  Rung first, last;
};

// Gives the first and the last rung of the slit between two edges, where both have the other one beside them, and it is
// no wider than allowed. Rungs are at the edges' ends, so that the slit of the next edge begins with the same one.
std::optional<std::array<Rung, 2>> Between(const Side& a, const Side& b, double width) {
  if (ZR_Dot(a.along, b.along) > 0 || std::abs(ZR_Cross(a.along, b.along)) > kMostTurn) return std::nullopt;
  const auto fromA = [&b](Point at) { return Rung{at, b.FootOf(at), b.outwards * -1}; };
  const auto fromB = [&a](Point at) { return Rung{a.FootOf(at), at, a.outwards}; };
  // The edges run against each other: the end of b lies beside the start of a.
  if (a.PlaceOf(b.to) >= a.length || a.PlaceOf(b.from) <= 0) return std::nullopt;
  Rung first = a.PlaceOf(b.to) > 0 ? fromB(b.to) : fromA(a.from);
  Rung last = a.PlaceOf(b.from) < a.length ? fromB(b.from) : fromA(a.to);
  const double before = first.GetWidth(), after = last.GetWidth();  // below 0 where the areas overlap
  if (before + after <= 0 || (before > width && after > width)) return std::nullopt;
  // The rung between these two at which the slit is as wide as allowed.
  const auto cut = [&](const Rung& narrow, const Rung& wide) {
    const double t = (width - narrow.GetWidth()) / (wide.GetWidth() - narrow.GetWidth());
    return Rung{ZR_Lerp(narrow.a, wide.a, t), ZR_Lerp(narrow.b, wide.b, t), a.outwards};
  };
  if (before > width) first = cut(last, first);
  if (after > width) last = cut(first, last);
  // Shorter than a step, it is none.
  if (ZR_Dot(last.a - first.a, a.along) < 1 || ZR_Dot(last.b - first.b, a.along) < 1) return std::nullopt;
  return std::array{first, last};
}

// Whether two lines run against each other. Only then they are worth the time that Between takes.
bool AreFacing(const GridLine& a, const GridLine& b) {
  const Point one = ToPoint(a.to - a.from), other = ToPoint(b.to - b.from);
  const double turn = ZR_Cross(one, other);
  return ZR_Dot(one, other) <= 0 &&
         turn * turn <= 1.01 * kMostTurn * kMostTurn * ZR_Dot(one, one) * ZR_Dot(other, other);
}

// Finds the slits up to that width between all edges that face each other and for which isWanted(a, b) is true.
std::vector<Slit> FindNarrow(std::span<const GridLine> all, double width, auto isWanted) {
  const auto apart = std::int32_t(std::ceil(width));
  const Strips strips(all, apart);
  return Collect<Slit>(strips.GetCount(), [&](std::size_t strip) {
    const std::span<const std::uint32_t> numbers = strips.GetNumbers(strip);
    const std::vector<GridLine> lines = strips.GetLines(strip, all);
    const BoxTree tree(lines);
    const auto find = [&](std::size_t i, std::vector<Slit>& found, std::vector<std::uint32_t>& near) {
      tree.FindNear(lines[i], near, apart);
      for (const std::uint32_t other : near) {
        if (other >= i) continue;  // each pair is looked at once
        // Both lines may be in several strips: the one that has this row takes them.
        const std::int32_t row = std::max(lines[i].GetTop(), lines[other].GetTop());
        if (!strips.Has(strip, row) || !AreFacing(lines[i], lines[other]) || !isWanted(numbers[i], numbers[other]))
          continue;
        if (const auto rungs = Between(Side(lines[i]), Side(lines[other]), width))
          found.push_back({numbers[i], numbers[other], (*rungs)[0], (*rungs)[1]});
      }
    };
    return CollectFrom<Slit>(lines.size(), find);
  });
}

// The middle of one of a slit's edges, and the edge's direction.
struct Mark {
  Point at, way;
};

// Gives the numbers of the marks that lie on the edges of an area. `tree` has the marks as dots.
std::vector<std::uint32_t> FindMarksOn(const Shape& area, std::span<const Mark> marks, const BoxTree& tree) {
  constexpr std::int32_t kApart = 2;       // steps: corners were rounded when the areas were united
  constexpr double kMostTurnOfEdge = 0.5;  // and short edges were turned by that
  std::vector<std::uint32_t> found, near;
  const std::vector<GridLine> edges = area.GetGridLines();
  if (edges.empty()) return found;
  BoxTree::Box box = BoxTree::BoxOf(edges.front());
  for (const GridLine& line : edges) box.Include(BoxTree::BoxOf(line));
  const bool isFarFromAll =
      tree.FindIn({box.left - kApart, box.top - kApart, box.right + kApart, box.bottom + kApart}, near, 0);
  if (isFarFromAll) return found;
  for (const GridLine& line : edges) {
    tree.FindNear(line, near, kApart);
    for (const std::uint32_t mark : near) {
      const auto& [at, way] = marks[mark];
      const Side side(line);
      const bool isAlong = ZR_Dot(side.along, way) > 0 && std::abs(ZR_Cross(side.along, way)) < kMostTurnOfEdge;
      if (isAlong && std::abs(ZR_Dot(at - side.from, side.outwards)) < kApart) found.push_back(mark);
    }
  }
  std::ranges::sort(found);
  return found;
}

// Tells for each slit whether it has the same area on both sides: then both its edges are that area's.
std::vector<bool> FindWithin(std::span<const Slit> slits, std::span<const GridLine> lines,
                             std::span<const Shape> areas) {
  std::vector<Mark> marks;  // those of slit i are 2 i and 2 i + 1
  std::vector<GridLine> dots;
  for (const auto& [a, b, first, last] : slits) {
    marks.push_back({ZR_MidPoint(first.a, last.a), Side(lines[a]).along});
    marks.push_back({ZR_MidPoint(first.b, last.b), Side(lines[b]).along});
  }
  for (const Mark& mark : marks) {
    const GridPoint dot{std::int32_t(std::llround(mark.at.y)), std::int32_t(std::llround(mark.at.x))};
    dots.push_back({dot, dot});
  }
  const BoxTree tree(dots);
  const auto found = Collect<std::size_t>(areas.size(), [&](std::size_t area) {
    const std::vector<std::uint32_t> own = FindMarksOn(areas[area], marks, tree);
    std::vector<std::size_t> within;
    for (std::size_t i = 1; i < own.size(); ++i) {
      if (own[i] % 2 == 1 && own[i - 1] + 1 == own[i]) within.push_back(own[i] / 2);
    }
    return within;
  });
  std::vector<bool> isWithin(slits.size());
  for (const std::size_t slit : found) isWithin[slit] = true;
  return isWithin;
}

// Between two curves, each pair of edges has a slit of its own. Gives together those whose boxes touch, by their
// numbers.
std::vector<std::vector<std::size_t>> JoinSlits(std::span<const Slit> slits, double width) {
  std::vector<CZR_DoubleRect> boxes;
  for (const auto& [a, b, first, last] : slits) {
    CZR_DoubleRect& box = boxes.emplace_back(ZR_BoxBetween(first.a, first.b));
    box.Include(last.a);
    box.Include(last.b);
    box = ZR_Inset(box, -width);
  }
  const ::BoxTree tree(boxes);
  std::vector<std::vector<std::size_t>> joined;
  std::vector<char> isTaken(slits.size());
  for (std::size_t i = 0; i < slits.size(); ++i) {
    if (std::exchange(isTaken[i], true)) continue;
    std::vector<std::size_t>& together = joined.emplace_back(1, i);
    for (std::size_t k = 0; k < together.size(); ++k) {
      for (const std::size_t near : tree.FindOverlapping(boxes[together[k]])) {
        if (!std::exchange(isTaken[near], true)) together.push_back(near);
      }
    }
  }
  return joined;
}

// Adds a patch over a slit, which reaches into the areas on both sides. It goes straight across where the slit begins
// and ends. Within the areas it is a step shorter at each end, so that it does not show beside them.
void AddPatch(const Rung& first, const Rung& last, Shape& patches) {
  const auto add = [&patches](Point at) { return patches.AppendPoint(at * (1 / Shape::kGrid)); };
  std::vector<std::size_t> points{add(first.a), add(first.b)};
  const auto addWithin = [&](Point from, Point to, Point edge) {  // the patch's side in one of the areas
    const Point in = edge * (1 / ZR_Length(edge));
    if (ZR_Dot(to - from, in) > 2) {
      points.push_back(add(from + in));
      points.push_back(add(to - in));
    } else {
      points.push_back(add(ZR_MidPoint(from, to)));
    }
  };
  addWithin(first.b + first.way * kOverlap, last.b + last.way * kOverlap, last.b - first.b);
  points.push_back(add(last.b));
  points.push_back(add(last.a));
  addWithin(last.a - last.way * kOverlap, first.a - first.way * kOverlap, first.a - last.a);
  for (std::size_t i = 0; i < points.size(); ++i) patches.AppendEdge(points[i], points[(i + 1) % points.size()]);
}

}  // namespace

Shape FindSlits(const Shape& united, std::span<const Shape> areas, double width) {
  Shape patches;
  const std::vector<GridLine> lines = united.GetGridLines();
  const std::vector<Slit> slits = FindNarrow(lines, width, [](auto, auto) { return true; });
  if (slits.empty()) return patches;
  const std::vector<bool> isWithin = FindWithin(slits, lines, areas);
  for (std::size_t i = 0; i < slits.size(); ++i) {
    if (!isWithin[i]) AddPatch(slits[i].first, slits[i].last, patches);
  }
  return patches;
}

Shape FindSlivers(const SeenArea& seen, std::uint32_t own, double width, double length, double gap) {
  std::vector<GridLine> lines = seen.shape.GetGridLines();
  for (GridLine& line : lines) std::swap(line.from, line.to);  // turned inside out, a sliver is a slit
  const std::vector<Slit> slits =
      FindNarrow(lines, width, [&seen](auto a, auto b) { return seen.sides[a] != seen.sides[b]; });
  Shape patches;
  for (const std::vector<std::size_t>& sliver : JoinSlits(slits, width)) {
    double sliverLength = 0;
    for (const std::size_t i : sliver) sliverLength += ZR_Distance(slits[i].first.a, slits[i].last.a);
    for (const std::size_t i : sliver) {
      const auto& [a, b, first, last] = slits[i];
      const bool isBetweenCovers = seen.sides[a] != own && seen.sides[b] != own;
      if (sliverLength >= length) {
        AddPatch(first, last, patches);
      } else if (isBetweenCovers) {
        if (const auto rungs = Between(Side(lines[a]), Side(lines[b]), gap))
          AddPatch((*rungs)[0], (*rungs)[1], patches);
      }
    }
  }
  return patches;
}

}  // namespace Sweep
