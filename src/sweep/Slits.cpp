#include "sweep/Slits.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <optional>

#include "core/threads/Parallel.h"
#include "geometry/Lines.h"
#include "sweep/BoxTree.h"

namespace Sweep {
namespace {

constexpr double kMostTurn = 0.2;      // of its sides against each other: a corner is no slit
constexpr double kOverlap = 3;         // how far a patch reaches into what it joins
constexpr std::size_t kAtOnce = 4096;  // edges

Point ToPoint(GridPoint at) { return {double(at.x), double(at.y)}; }

// In whole steps.
std::vector<GridLine> LinesOf(const Shape& shape) {
  const auto toGrid = [&shape](std::size_t point) {
    const Point at = shape.GetPoints()[point] * Shape::kGrid;
    return GridPoint{std::llround(at.y), std::llround(at.x)};
  };
  std::vector<GridLine> lines;
  lines.reserve(shape.GetEdges().size());
  for (const auto [start, end] : shape.GetEdges()) lines.push_back({toGrid(start), toGrid(end)});
  return lines;
}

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

// Across a slit.
struct Rung {
  Point a, b, way;  // the way from a to b, of length 1

  double GetWidth() const { return ZR_Dot(b - a, way); }
};

struct Slit {
  std::size_t a, b;  // edges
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
  const auto cut = [&](const Rung& narrow, const Rung& wide) {
    const double t = (width - narrow.GetWidth()) / (wide.GetWidth() - narrow.GetWidth());
    return Rung{ZR_Lerp(narrow.a, wide.a, t), ZR_Lerp(narrow.b, wide.b, t), a.outwards};
  };
  if (before > width) first = cut(last, first);
  if (after > width) last = cut(first, last);
  if (ZR_Dot(last.a - first.a, a.along) < 1 || ZR_Dot(last.b - first.b, a.along) < 1) return std::nullopt;
  return std::array{first, last};
}

std::vector<Slit> FindNarrow(const std::vector<GridLine>& lines, double width) {
  const BoxTree tree(lines);
  std::vector<std::vector<Slit>> found((lines.size() + kAtOnce - 1) / kAtOnce);
  ZR_RunInParallel(found.size(), [&](std::size_t part) {
    std::vector<std::uint32_t> near;
    for (std::size_t i = part * kAtOnce; i < std::min(lines.size(), (part + 1) * kAtOnce); ++i) {
      tree.FindNear(lines[i], near, std::int32_t(std::ceil(width)));
      const Side a(lines[i]);
      for (const std::uint32_t other : near) {
        if (other >= i) continue;
        if (const auto rungs = Between(a, Side(lines[other]), width)) {
          found[part].push_back({i, other, (*rungs)[0], (*rungs)[1]});
        }
      }
    }
  });
  std::vector<Slit> all;
  for (const auto& part : found) all.insert(all.end(), part.begin(), part.end());
  return all;
}

// Tells which areas an edge of their union belongs to.
class Owners {
 public:
  explicit Owners(std::span<const Shape> areas) : m_lines(Collect(areas, m_areas)), m_tree(m_lines) {}

  // In order. The edge is that of the union, the place is on it.
  std::vector<std::uint32_t> Find(const Side& edge, Point at) {
    const GridPoint place{std::llround(at.y), std::llround(at.x)};
    m_tree.FindNear({place, place}, m_near, 2);
    std::vector<std::uint32_t> owners;
    for (const std::uint32_t each : m_near) {
      const Side side(m_lines[each]);
      const bool isAlong = ZR_Dot(side.along, edge.along) > 0 && std::abs(ZR_Cross(side.along, edge.along)) < 0.5;
      if (isAlong && std::abs(ZR_Dot(at - side.from, side.outwards)) < 2) owners.push_back(m_areas[each]);
    }
    std::ranges::sort(owners);
    return owners;
  }

 private:
  static std::vector<GridLine> Collect(std::span<const Shape> areas, std::vector<std::uint32_t>& owners) {
    std::vector<GridLine> lines;
    for (std::size_t area = 0; area < areas.size(); ++area) {
      const std::vector<GridLine> own = LinesOf(areas[area]);
      lines.insert(lines.end(), own.begin(), own.end());
      owners.resize(lines.size(), std::uint32_t(area));
    }
    return lines;
  }

  std::vector<std::uint32_t> m_areas;  // of each line
  std::vector<GridLine> m_lines;
  BoxTree m_tree;
  std::vector<std::uint32_t> m_near;
};

bool ShareOne(const std::vector<std::uint32_t>& a, const std::vector<std::uint32_t>& b) {
  return std::ranges::any_of(a, [&b](std::uint32_t each) { return std::ranges::binary_search(b, each); });
}

// It goes straight across the slit where that begins and ends, and draws in within the areas: it shows nowhere else.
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
  const std::vector<GridLine> lines = LinesOf(united);
  const std::vector<Slit> slits = FindNarrow(lines, width);
  if (slits.empty()) return patches;
  Owners owners(areas);
  for (const auto& [a, b, first, last] : slits) {
    const Point onA = ZR_MidPoint(first.a, last.a), onB = ZR_MidPoint(first.b, last.b);
    if (!ShareOne(owners.Find(Side(lines[a]), onA), owners.Find(Side(lines[b]), onB))) AddPatch(first, last, patches);
  }
  return patches;
}

}  // namespace Sweep
