#include "geometry/Seams.h"

#include <algorithm>
#include <optional>

#include "geometry/Lines.h"
#include "geometry/VyrnPathList.h"

namespace {

constexpr double kRounding = 0.05;  // units: how exactly files tell a point twice

struct Piece {
  Point start{}, control1{}, control2{}, end{};
  bool isCurve = false;
};
using Loop = std::vector<Piece>;

Loop ToLoop(const CZR_VyrnPath& path) {
  Loop loop;
  for (const PathSegment& segment : path.GetSegments()) {
    Piece& piece = loop.emplace_back(Piece{.start = segment.start->position, .end = segment.end->position});
    piece.isCurve = segment.IsCurve();
    if (!piece.isCurve) continue;
    piece.control1 = segment.control1->position;
    piece.control2 = segment.control2->position;
  }
  return loop;
}

// Two lines that lead along the same way, there and back, by their places in the loop.
std::optional<std::pair<std::size_t, std::size_t>> FindSeam(const Loop& loop) {
  struct Line {
    double middle;
    std::size_t index;
  };
  std::vector<Line> lines;
  for (std::size_t i = 0; i < loop.size(); ++i) {
    const Piece& piece = loop[i];
    if (!piece.isCurve && ZR_Distance(piece.start, piece.end) > 2 * kRounding)
      lines.push_back({(piece.start.x + piece.end.x) / 2, i});
  }
  std::ranges::sort(lines, {}, &Line::middle);
  for (auto there = lines.begin(); there != lines.end(); ++there) {
    for (auto back = there + 1; back != lines.end() && back->middle - there->middle <= kRounding; ++back) {
      const Piece &a = loop[there->index], &b = loop[back->index];
      if (ZR_IsNear(a.start, b.end, kRounding) && ZR_IsNear(a.end, b.start, kRounding))
        return std::minmax(there->index, back->index);
    }
  }
  return std::nullopt;
}

void AddLoop(const Loop& loop, CZR_VyrnPathList& outline) {
  if (loop.size() < 2) return;
  outline.MoveTo(PathEnd::Open, loop.front().start.x, loop.front().start.y);
  for (const Piece& piece : loop) {
    if (piece.isCurve) {
      outline.CurveTo(piece.control1.x, piece.control1.y, piece.control2.x, piece.control2.y, piece.end.x, piece.end.y);
    } else {
      outline.LineTo(piece.end.x, piece.end.y);
    }
  }
  outline.EndPath(PathEnd::Close);
}

}  // namespace

void ZR_PartSeams(CZR_VyrnPathList& outline) {
  std::vector<CZR_VyrnPath*> parted;
  std::vector<Loop> whole, loops;
  for (const auto& path : outline.GetPaths()) {
    Loop loop = path->IsClosed() ? ToLoop(*path) : Loop{};
    if (!FindSeam(loop)) continue;
    parted.push_back(path.get());
    loops.push_back(std::move(loop));
  }
  while (!loops.empty()) {
    Loop loop = std::move(loops.back());
    loops.pop_back();
    const auto seam = FindSeam(loop);
    if (!seam) {
      whole.push_back(std::move(loop));
      continue;
    }
    const auto there = loop.begin() + std::ptrdiff_t(seam->first), back = loop.begin() + std::ptrdiff_t(seam->second);
    loops.emplace_back(there + 1, back);
    loop.erase(there, back + 1);
    loops.push_back(std::move(loop));
  }
  if (parted.empty()) return;
  outline.RemovePaths(parted);
  for (const Loop& loop : whole) AddLoop(loop, outline);
}
