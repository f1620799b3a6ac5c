#include "pathops/NearParts.h"

#include <algorithm>
#include <cmath>

#include "core/threads/Parallel.h"

namespace {

using ClipperLib::cInt;
using ClipperLib::IntPoint;

struct Box {
  cInt left = ClipperLib::hiRange, top = ClipperLib::hiRange, right = -ClipperLib::hiRange,
       bottom = -ClipperLib::hiRange;

  void Include(const Box& other) {
    left = std::min(left, other.left), top = std::min(top, other.top);
    right = std::max(right, other.right), bottom = std::max(bottom, other.bottom);
  }
  unsigned SidesOf(IntPoint at) const {  // on which the point lies outside
    constexpr cInt kAround = 100;        // steps: what ends there shows nowhere
    return unsigned(at.X < left - kAround) | unsigned(at.X > right + kAround) << 1 |
           unsigned(at.Y < top - kAround) << 2 | unsigned(at.Y > bottom + kAround) << 3;
  }
};

struct Item {
  std::size_t number;
  Box box;
};

// The line without its detours beyond one side of the box. Empty: all of the line lies beyond one side.
IntPolygon Near(const IntPolygon& line, const Box& box) {
  IntPolygon near;
  unsigned before = 0, common = ~0u;
  for (std::size_t i = 0; i < line.size(); ++i) {
    const unsigned sides = box.SidesOf(line[i]);
    common &= sides;
    if (i > 0 && i + 1 < line.size() && (before & sides & box.SidesOf(line[i + 1])) != 0) continue;
    near.push_back(line[i]);
    before = sides;
  }
  return common == 0 ? near : IntPolygon();
}

IntFigure Near(const IntFigure& area, const Box& box) {
  IntFigure near;
  const auto add = [&box](const IntPolygons& lines, IntPolygons& found) {
    for (const IntPolygon& line : lines) {
      if (IntPolygon part = Near(line, box); !part.empty()) found.push_back(std::move(part));
    }
  };
  add(area.closed, near.closed);
  add(area.open, near.open);
  return near;
}

// Divides the figures into halves that lie together, until one figure, or little of the area, is left.
void Divide(std::span<Item> items, const IntFigure& area,
            const std::function<void(std::size_t, const IntFigure&)>& use) {
  constexpr std::size_t kFewNodes = 100, kWorthThreads = 16;
  Box all;
  for (const Item& item : items) all.Include(item.box);
  const IntFigure near = Near(area, all);
  std::size_t nodes = 0;
  for (const IntPolygons* const lines : {&near.closed, &near.open}) {
    for (const IntPolygon& line : *lines) nodes += line.size();
  }
  if (items.size() == 1 || (nodes < kFewNodes && items.size() < kWorthThreads)) {
    for (const Item& item : items) use(item.number, near);
    return;
  }
  const std::size_t middle = items.size() / 2;
  const bool isWide = all.right - all.left > all.bottom - all.top;
  std::ranges::nth_element(items, items.begin() + std::ptrdiff_t(middle), {}, [isWide](const Item& item) {
    return isWide ? item.box.left + item.box.right : item.box.top + item.box.bottom;
  });
  const std::span<Item> halves[] = {items.first(middle), items.subspan(middle)};
  if (items.size() < kWorthThreads) {
    for (const auto half : halves) Divide(half, near, use);
  } else {
    ZR_RunInParallel(2, [&](std::size_t i) { Divide(halves[i], near, use); });
  }
}

}  // namespace

void ZR_ForEachNear(std::span<const IntFigure> figures, const IntFigure& area,
                    const std::function<void(std::size_t, const IntFigure&)>& use) {
  std::vector<Item> items;
  for (std::size_t i = 0; i < figures.size(); ++i) {
    Box box;
    for (const IntPolygons* const lines : {&figures[i].closed, &figures[i].open}) {
      for (const IntPolygon& line : *lines) {
        for (const IntPoint at : line) box.Include({at.X, at.Y, at.X, at.Y});
      }
    }
    if (!figures[i].IsEmpty()) items.push_back({i, box});
  }
  if (!items.empty()) Divide(items, area, use);
}

IntPolygons ZR_GetNear(const IntPolygons& area, const CZR_DoubleRect& box) {
  const auto stepsOf = [](double units) { return cInt(std::llround(units * kClipperScale)); };
  return Near({area, {}}, {stepsOf(box.left), stepsOf(box.top), stepsOf(box.right), stepsOf(box.bottom)}).closed;
}
