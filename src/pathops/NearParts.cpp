#include "pathops/NearParts.h"

#include <algorithm>

#include "core/threads/Parallel.h"
#include "geometry/BoxTree.h"
#include "geometry/Boxes.h"

namespace {

using ClipperLib::IntPoint;

// Beyond which sides of the box a point lies: a bit for each of left, right, top and bottom.
unsigned SidesOf(const CZR_DoubleRect& box, IntPoint at) {
  constexpr double kAround = 100;  // steps: what ends there shows nowhere
  const double x = double(at.X), y = double(at.Y);
  return unsigned(x < box.left - kAround) | unsigned(x > box.right + kAround) << 1 |
         unsigned(y < box.top - kAround) << 2 | unsigned(y > box.bottom + kAround) << 3;
}

struct Item {
  std::size_t number;
  CZR_DoubleRect box;  // steps
};

// The line without its detours beyond one side of the box. Empty: all of the line lies beyond one side.
IntPolygon Near(const IntPolygon& line, const CZR_DoubleRect& box) {
  IntPolygon near;
  unsigned before = 0, common = ~0u;  // the sides beyond which the last corner kept lies, and all corners do
  for (std::size_t i = 0; i < line.size(); ++i) {
    const unsigned sides = SidesOf(box, line[i]);
    common &= sides;
    const bool isEnd = i == 0 || i + 1 == line.size();
    const bool isDetour = !isEnd && (before & sides & SidesOf(box, line[i + 1])) != 0;
    if (isDetour) continue;
    near.push_back(line[i]);
    before = sides;
  }
  return common == 0 ? near : IntPolygon();
}

IntFigure Near(const IntFigure& area, const CZR_DoubleRect& box) {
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
  const CZR_DoubleRect all = ZR_UniteBoxes(items, &Item::box);
  const IntFigure near = Near(area, all);
  const std::size_t nodes = ClipperBridge::CountPoints(near.closed) + ClipperBridge::CountPoints(near.open);
  if (items.size() == 1 || (nodes < kFewNodes && items.size() < kWorthThreads)) {
    for (const Item& item : items) use(item.number, near);
    return;
  }
  const std::size_t middle = items.size() / 2;
  const bool isWide = all.Width() > all.Height();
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
    if (figures[i].IsEmpty()) continue;
    const std::span<const IntPolygon> lines[] = {figures[i].closed, figures[i].open};
    items.push_back({i, ZR_UniteBoxes(lines | std::views::join, ClipperBridge::BoxOf)});
  }
  if (!items.empty()) Divide(items, area, use);
}

IntPolygons ZR_GetNear(const IntPolygons& area, const CZR_DoubleRect& box) {
  return Near({area, {}}, ZR_ScaledBox(box, kClipperScale)).closed;
}

static std::vector<CZR_DoubleRect> ListSides(const IntPolygons& polygons, double around) {
  std::vector<CZR_DoubleRect> sides;
  for (const IntPolygon& polygon : polygons) {
    IntPoint from = polygon.empty() ? IntPoint() : polygon.back();
    for (const IntPoint to : polygon) {
      sides.push_back(ZR_Inset(ZR_BoxBetween({double(from.X), double(from.Y)}, {double(to.X), double(to.Y)}), -around));
      from = to;
    }
  }
  return sides;
}

bool ZR_MayMeet(const IntPolygons& a, const IntPolygons& b, double apart) {
  const BoxTree tree(ListSides(a, apart * kClipperScale));
  return std::ranges::any_of(ListSides(b, 0), [&](const auto& side) { return !tree.FindOverlapping(side).empty(); });
}
