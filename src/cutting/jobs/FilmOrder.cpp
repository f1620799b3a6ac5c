#include "cutting/jobs/FilmOrder.h"

#include <functional>
#include <limits>

#include "core/threads/Stopping.h"
#include "cutting/jobs/InnerFirst.h"
#include "document/objects/ObjectHit.h"
#include "document/objects/VyrnObject.h"
#include "geometry/BoxTree.h"
#include "geometry/Boxes.h"
#include "geometry/Lines.h"
#include "pathops/CutLook.h"
#include "pathops/SeenShapes.h"

namespace {

using Pair = CutOutPieces::Pair;  // of a film, and one on which it lies
constexpr double kAlways = std::numeric_limits<double>::infinity();

struct Shape {
  const CZR_VyrnObject* object;
  std::size_t film;
  CZR_DoubleRect box;
  bool isArea, hides;
};

// From the back. Lines with open ends make no piece.
std::vector<Shape> ListShapes(const std::vector<CUT_COLOR_GROUP>& films) {
  std::vector<Shape> shapes;
  for (std::size_t film = 0; film < films.size(); ++film) {
    for (const CZR_VyrnObject* const object : films[film].objects) {
      const CZR_DoubleRect& box = object->GetBounds();
      if (!ZR_IsFinite(box)) continue;
      const bool isArea = ZR_IsCutArea(*object);
      if (isArea || ZR_CutsOut(*object)) shapes.push_back({object, film, box, isArea, ZR_HidesOthers(*object)});
    }
  }
  std::ranges::sort(shapes, {}, [](const Shape& shape) { return shape.object->GetTreeOrder(); });
  return shapes;
}

bool HasBoxAround(const Shape& outer, const Shape& inner) {
  constexpr double kNear = 2;  // units
  return ZR_Inset(outer.box, -kNear).Contains(inner.box);
}

// Whether a shape is there at a point. An outline without a fill comes out as a whole piece.
bool IsAt(const Shape& shape, Point units) { return ZR_IsFilledAt(*shape.object, units, RenderFlags::All); }

// Whether an outline without a fill is drawn around a shape, which its piece would cover, or along the shape's edge.
bool IsAround(const Shape& outline, const Shape& shape) {
  return !outline.isArea && HasBoxAround(outline, shape) &&
         (HasBoxAround(shape, outline) || IsAt(outline, shape.box.Center()));
}

// Measures how much of each film lies on another one: the sizes of all shapes whose middle has that one next behind it.
// Black eyes on a yellow face on a black head do not count: the head shows through the face, or the eyes lie on it.
std::map<Pair, double> MeasureLaid(const std::vector<CUT_COLOR_GROUP>& films) {
  std::map<Pair, double> laid;
  const std::vector<Shape> shapes = ListShapes(films);
  std::vector<CZR_DoubleRect> boxes;
  for (const Shape& shape : shapes) boxes.push_back(shape.box);
  const BoxTree tree(boxes);
  for (std::size_t i = 0; i < shapes.size(); ++i) {
    ZR_StopIfAsked();
    const Shape& shape = shapes[i];
    const std::size_t film = shape.film;
    const Point middle = shape.box.Center();
    std::vector<std::size_t> behind = tree.FindOverlapping({middle.x, middle.y, middle.x, middle.y});
    for (const std::size_t k : behind) {
      if (film != shapes[k].film && IsAround(shapes[k], shape)) laid[{film, shapes[k].film}] = kAlways;
    }
    // An outline along an area's edge may vanish under other films: that edge is seen all the same.
    const auto isItsArea = [&](std::size_t k) {
      return shapes[k].isArea && HasBoxAround(shapes[k], shape) && IsAround(shape, shapes[k]);
    };
    if (!shape.isArea && std::ranges::any_of(behind, isItsArea)) continue;
    std::erase_if(behind, [&](std::size_t k) {
      return k >= i || (shape.hides && !shapes[k].hides) || (shape.isArea && !shapes[k].isArea) ||
             !IsAt(shapes[k], middle);
    });
    if (!shape.hides) {  // it would vanish under the other film
      for (const std::size_t k : behind) {
        if (!IsAround(shape, shapes[k])) laid[std::minmax(film, shapes[k].film, std::greater())] = kAlways;
      }
      continue;
    }
    const auto others = std::ranges::partition(behind, [&](std::size_t k) { return shapes[k].film == film; });
    if (others.empty()) continue;
    const std::size_t next = std::ranges::max(others);
    if (std::all_of(behind.begin(), others.begin(), [next](std::size_t own) { return own > next; }))
      laid[{film, shapes[next].film}] += shape.box.Width() + shape.box.Height();
  }
  return laid;
}

// Which films come after which, also by way of others. With hundreds of see-through colors, each may lie on all below.
class Pile {
 public:
  explicit Pile(std::size_t films) : m_under(films, std::vector<char>(films)) {}

  bool LiesOn(std::size_t film, std::size_t other) const { return m_under[film][other]; }
  void Lay(std::size_t film, std::size_t other) {
    if (LiesOn(film, other)) return;
    for (std::size_t i = 0; i < m_under.size(); ++i) {
      if (i != film && !LiesOn(i, film)) continue;
      if (LiesOn(i, other)) continue;  // then it lies on all below that one, too
      m_under[i][other] = true;
      std::ranges::transform(m_under[i], m_under[other], m_under[i].begin(), std::bit_or());
    }
  }

 private:
  std::vector<std::vector<char>> m_under;
};

}  // namespace

void ZR_PutAsLaid(std::vector<CUT_COLOR_GROUP>& films) {
  if (films.size() < 2) return;
  std::vector<std::pair<double, Pair>> wanted;
  const std::map<Pair, double> laid = MeasureLaid(films);
  for (const auto& [pair, size] : laid) {
    const auto back = laid.find({pair.second, pair.first});
    if (back == laid.end() || size > back->second) wanted.emplace_back(size, pair);
  }
  // Films may lie on each other in a ring: there the pair gives way of which the least does.
  std::ranges::stable_sort(wanted, std::greater(), &std::pair<double, Pair>::first);
  std::vector<Pair> pairs;
  Pile pile(films.size());
  for (const auto& [size, pair] : wanted) {
    if (pile.LiesOn(pair.second, pair.first)) continue;
    pile.Lay(pair.first, pair.second);
    pairs.push_back(pair);
  }
  std::vector<CUT_COLOR_GROUP> before = std::exchange(films, {});
  for (const std::size_t i : ZR_PutAfter(before.size(), pairs)) films.push_back(std::move(before[i]));
}

std::vector<Pair> ZR_ListFixed(const std::vector<CUT_COLOR_GROUP>& films) {
  std::vector<Pair> fixed;
  for (const auto& [pair, size] : MeasureLaid(films)) {
    if (size == kAlways) fixed.push_back(pair);
  }
  return fixed;
}
