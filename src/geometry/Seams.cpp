#include "geometry/Seams.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <optional>

#include "geometry/Lines.h"
#include "geometry/Segments.h"
#include "geometry/VyrnPathList.h"

namespace {

// How exactly files tell a point twice, in units. Small drawings may grow.
double GetRounding(const CZR_DoubleRect& box) { return std::min(std::max(box.Width(), box.Height()) / 5000, 0.1); }

// A seam is where one line leads from `from` to `to`, and a later one back.
struct Seam {
  std::size_t there, back;
  Point from, to;
};

// Gives two straight lines of a loop that lie on each other, and run against each other. None: there are none.
std::optional<Seam> FindSeam(const OutlineSegments& loop, double rounding) {
  constexpr std::size_t kMost = 1000;  // longer outlines were traced or scanned, and would take long
  const double least = 2 * rounding;
  struct Line {
    double left, right;
    std::size_t index;
  };
  std::vector<Line> lines;
  for (std::size_t i = 0; i < loop.size(); ++i) {
    const auto& [line, isCurve] = loop[i];
    if (!isCurve && ZR_Distance(line.start, line.end) > least)
      lines.push_back({std::min(line.start.x, line.end.x), std::max(line.start.x, line.end.x), i});
  }
  if (lines.size() > kMost) return std::nullopt;
  std::ranges::sort(lines, {}, &Line::left);
  for (auto one = lines.begin(); one != lines.end(); ++one) {
    for (auto other = one + 1; other != lines.end() && other->left <= one->right + rounding; ++other) {
      const auto [there, back] = std::minmax(one->index, other->index);
      const CZR_CubicBezier &a = loop[there].curve, &b = loop[back].curve;
      const double length = ZR_Distance(a.start, a.end);
      const Point way = (a.end - a.start) * (1 / length), start = b.start - a.start, end = b.end - a.start;
      if (std::abs(ZR_Cross(way, start)) > rounding || std::abs(ZR_Cross(way, end)) > rounding) continue;
      // The second line runs back, so that its end comes first on the way of the first line.
      const double from = std::max(0., ZR_Dot(way, end)), to = std::min(length, ZR_Dot(way, start));
      if (to - from > least) return Seam{there, back, a.start + way * from, a.start + way * to};
    }
  }
  return std::nullopt;
}

// What lies on one side of the seam, and what on the other.
std::array<OutlineSegments, 2> PartAt(const Seam& seam, const OutlineSegments& loop, double rounding) {
  const auto there = loop.begin() + std::ptrdiff_t(seam.there), back = loop.begin() + std::ptrdiff_t(seam.back);
  const auto addLine = [rounding](OutlineSegments& to, Point start, Point end) {
    if (ZR_Distance(start, end) > rounding) to.push_back(ZR_LineSegment(start, end));
  };
  OutlineSegments outer(loop.begin(), there), inner;
  addLine(outer, there->curve.start, seam.from);
  addLine(outer, seam.from, back->curve.end);
  outer.insert(outer.end(), back + 1, loop.end());
  addLine(inner, seam.to, there->curve.end);
  inner.insert(inner.end(), there + 1, back);
  addLine(inner, back->curve.start, seam.to);
  return {std::move(outer), std::move(inner)};
}

}  // namespace

void ZR_PartSeams(CZR_VyrnPathList& outline) {
  std::vector<CZR_VyrnPath*> parted;
  std::vector<OutlineSegments> whole;
  for (const auto& path : outline.GetPaths()) {
    if (!path->IsClosed()) continue;
    const double rounding = GetRounding(path->GetNodeBounds());
    std::vector<OutlineSegments> loops{ZR_GetSegments(*path)};
    if (!FindSeam(loops.front(), rounding)) continue;
    parted.push_back(path.get());
    while (!loops.empty()) {
      OutlineSegments loop = std::move(loops.back());
      loops.pop_back();
      if (const auto seam = FindSeam(loop, rounding)) {
        std::ranges::move(PartAt(*seam, loop, rounding), std::back_inserter(loops));
      } else {
        whole.push_back(std::move(loop));
      }
    }
  }
  if (parted.empty()) return;
  outline.RemovePaths(parted);
  for (const OutlineSegments& loop : whole) {
    if (loop.size() > 1) outline.AddPath(ZR_MakePath(loop)).Close();
  }
  outline.UpdateBoundsAndNotify();
}
