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

  double PlaceOf(Point at) const { return ZR_Dot(at - from, along); }
  Point FootOf(Point at) const { return from + along * PlaceOf(at); }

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

// The part of a slit that both edges have beside them. Neighbours share their rungs.
std::optional<std::array<Rung, 2>> Between(const Side& a, const Side& b, double width) {
  if (ZR_Dot(a.along, b.along) > 0 || std::abs(ZR_Cross(a.along, b.along)) > kMostTurn) return std::nullopt;
  const auto fromA = [&b](Point at) { return Rung{at, b.FootOf(at), b.outwards * -1}; };
  const auto fromB = [&a](Point at) { return Rung{a.FootOf(at), at, a.outwards}; };
  if (a.PlaceOf(b.to) >= a.length || a.PlaceOf(b.from) <= 0) return std::nullopt;
  Rung first = a.PlaceOf(b.to) > 0 ? fromB(b.to) : fromA(a.from);
  Rung last = a.PlaceOf(b.from) < a.length ? fromB(b.from) : fromA(a.to);
  const double before = first.GetWidth(), after = last.GetWidth();
  if (before + after <= 0 || (before > width && after > width)) return std::nullopt;
  // The rung between these two at which the slit is as wide as allowed.
  const auto cut = [&](const Rung& narrow, const Rung& wide) {
    const double t = (width - narrow.GetWidth()) / (wide.GetWidth() - narrow.GetWidth());
    return Rung{ZR_Lerp(narrow.a, wide.a, t), ZR_Lerp(narrow.b, wide.b, t), a.outwards};
  };
  if (before > width) first = cut(last, first);
  if (after > width) last = cut(first, last);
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

// Asks isWanted(a, b) for edges that face each other.
std::vector<Slit> FindNarrow(std::span<const GridLine> all, double width, auto isWanted) {
  const auto apart = std::int32_t(std::ceil(width));
  const Strips strips(all, apart);
  return Collect<Slit>(strips.GetCount(), [&](std::size_t strip) {
    const std::span<const std::uint32_t> numbers = strips.GetNumbers(strip);
    const std::vector<GridLine> lines = strips.GetLines(strip, all);
    const BoxTree tree(lines);
    return CollectFrom<Slit>(
        lines.size(), [&](std::size_t i, std::vector<Slit>& found, std::vector<std::uint32_t>& near) {
          tree.FindNear(lines[i], near, apart);
          for (const std::uint32_t other : near) {
            const std::int32_t row = std::max(lines[i].GetTop(), lines[other].GetTop());  // one strip has this row
            if (other >= i || !strips.Has(strip, row) || !AreFacing(lines[i], lines[other]) ||
                !isWanted(numbers[i], numbers[other]))
              continue;
            if (const auto rungs = Between(Side(lines[i]), Side(lines[other]), width)) {
              found.push_back({numbers[i], numbers[other], (*rungs)[0], (*rungs)[1]});
            }
          }
        });
  });
}

// Tells for each slit whether it has the same area on both sides.
std::vector<bool> FindWithin(std::span<const Slit> slits, std::span<const GridLine> lines,
                             std::span<const Shape> areas) {
  std::vector<Point> places, ways;  // on each slit's two edges
  std::vector<GridLine> dots;
  for (const auto& [a, b, first, last] : slits) {
    places.insert(places.end(), {ZR_MidPoint(first.a, last.a), ZR_MidPoint(first.b, last.b)});
    ways.insert(ways.end(), {Side(lines[a]).along, Side(lines[b]).along});
  }
  for (const Point at : places) {
    const GridPoint dot{std::int32_t(std::llround(at.y)), std::int32_t(std::llround(at.x))};
    dots.push_back({dot, dot});
  }
  constexpr std::int32_t kApart = 2;
  const BoxTree tree(dots);
  const auto found = Collect<std::size_t>(areas.size(), [&](std::size_t area) {
    std::vector<std::size_t> within;
    std::vector<std::uint32_t> own, near;  // places on the area's edges
    const std::vector<GridLine> edges = areas[area].GetGridLines();
    if (edges.empty()) return within;
    BoxTree::Box box = BoxTree::BoxOf(edges.front());
    for (const GridLine& line : edges) box.Include(BoxTree::BoxOf(line));
    if (tree.FindIn({box.left - kApart, box.top - kApart, box.right + kApart, box.bottom + kApart}, near, 0))
      return within;
    for (const GridLine& line : edges) {
      tree.FindNear(line, near, kApart);
      for (const std::uint32_t place : near) {
        const Side side(line);
        const bool isAlong = ZR_Dot(side.along, ways[place]) > 0 && std::abs(ZR_Cross(side.along, ways[place])) < 0.5;
        if (isAlong && std::abs(ZR_Dot(places[place] - side.from, side.outwards)) < 2) own.push_back(place);
      }
    }
    std::ranges::sort(own);
    // The places of slit i are 2 i and 2 i + 1: where the area has both on its edges, it lies on both sides.
    for (std::size_t i = 1; i < own.size(); ++i) {
      if (own[i] % 2 == 1 && own[i - 1] + 1 == own[i]) within.push_back(own[i] / 2);
    }
    return within;
  });
  std::vector<bool> isWithin(slits.size());
  for (const std::size_t slit : found) isWithin[slit] = true;
  return isWithin;
}

// Adds a patch over a slit. It goes straight across where the slit begins and ends, and draws in within the areas, so
// that it shows nowhere else.
void AddPatch(const Rung& first, const Rung& last, Shape& patches) {
  const auto add = [&patches](Point at) { return patches.AppendPoint(at * (1 / Shape::kGrid)); };
  std::vector<std::size_t> points{add(first.a), add(first.b)};
  const auto addWithin = [&](Point from, Point to, Point edge) {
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
  for (GridLine& line : lines) std::swap(line.from, line.to);  // what is narrow is a slit outside of them
  const std::vector<Slit> slits =
      FindNarrow(lines, width, [&seen](auto a, auto b) { return seen.sides[a] != seen.sides[b]; });
  std::vector<CZR_DoubleRect> boxes;
  for (const auto& [a, b, first, last] : slits) {
    CZR_DoubleRect& box = boxes.emplace_back(ZR_BoxBetween(first.a, first.b));
    box.Include(last.a);
    box.Include(last.b);
    box = ZR_Inset(box, -width);
  }
  const ::BoxTree tree(boxes);
  Shape patches;
  std::vector<char> isTaken(slits.size());
  std::vector<std::size_t> part;  // what hangs together
  for (std::size_t i = 0; i < slits.size(); ++i) {
    if (std::exchange(isTaken[i], true)) continue;
    part.assign(1, i);
    double itsLength = 0;
    for (std::size_t k = 0; k < part.size(); ++k) {
      itsLength += ZR_Distance(slits[part[k]].first.a, slits[part[k]].last.a);
      for (const std::size_t near : tree.FindOverlapping(boxes[part[k]])) {
        if (!std::exchange(isTaken[near], true)) part.push_back(near);
      }
    }
    for (const std::size_t k : part) {
      const auto& [a, b, first, last] = slits[k];
      if (itsLength >= length) {
        AddPatch(first, last, patches);
      } else if (seen.sides[a] != own && seen.sides[b] != own) {
        if (const auto rungs = Between(Side(lines[a]), Side(lines[b]), gap))
          AddPatch((*rungs)[0], (*rungs)[1], patches);
      }
    }
  }
  return patches;
}

}  // namespace Sweep
