#include "cutting/jobs/FilmOrder.h"

#include <functional>
#include <limits>

#include "core/threads/Stopping.h"
#include "cutting/jobs/InnerFirst.h"
#include "document/objects/VyrnObject.h"
#include "geometry/BoxTree.h"
#include "geometry/Lines.h"
#include "pathops/CutLook.h"
#include "pathops/SeenShapes.h"

namespace {

using Pair = CutOutPieces::Pair;  // of a film, and one on which it lies
constexpr double kAlways = std::numeric_limits<double>::infinity();

struct Shape {
  const CZR_VyrnObject* object;
  std::size_t film;
  bool hides;
};

// From the back. Lines with open ends make no piece.
std::vector<Shape> ListShapes(const std::vector<CUT_COLOR_GROUP>& films) {
  std::vector<Shape> shapes;
  for (std::size_t film = 0; film < films.size(); ++film) {
    for (const CZR_VyrnObject* const object : films[film].objects) {
      if (!ZR_IsFinite(object->GetBounds())) continue;
      if (ZR_IsCutArea(*object) || ZR_CutsOut(*object)) shapes.push_back({object, film, ZR_HidesOthers(*object)});
    }
  }
  std::ranges::sort(shapes, {}, [](const Shape& shape) { return shape.object->GetTreeOrder(); });
  return shapes;
}

// Measures how much of each film lies on another one: the sizes of all shapes whose middle has that one next behind it.
// Black eyes on a yellow face on a black head do not count: the head shows through the face, or the eyes lie on it.
std::map<Pair, double> MeasureLaid(const std::vector<CUT_COLOR_GROUP>& films) {
  std::map<Pair, double> laid;
  const std::vector<Shape> shapes = ListShapes(films);
  std::vector<CZR_DoubleRect> boxes;
  for (const Shape& shape : shapes) boxes.push_back(shape.object->GetBounds());
  const BoxTree tree(boxes);
  for (std::size_t i = 0; i < shapes.size(); ++i) {
    ZR_StopIfAsked();
    const auto& [object, film, hides] = shapes[i];
    const Point middle = boxes[i].Center();
    std::vector<std::size_t> behind = tree.FindOverlapping({middle.x, middle.y, middle.x, middle.y});
    std::erase_if(behind, [&](std::size_t k) { return k >= i || (hides && !shapes[k].hides); });
    if (!hides) {
      for (const std::size_t k : behind) laid[std::minmax(film, shapes[k].film, std::greater())] = kAlways;
      continue;
    }
    const auto others = std::ranges::partition(behind, [&](std::size_t k) { return shapes[k].film == film; });
    if (others.empty()) continue;
    const std::size_t next = std::ranges::max(others);
    if (std::all_of(behind.begin(), others.begin(), [next](std::size_t own) { return own > next; }))
      laid[{film, shapes[next].film}] += boxes[i].Width() + boxes[i].Height();
  }
  return laid;
}

}  // namespace

void ZR_PutAsLaid(std::vector<CUT_COLOR_GROUP>& films) {
  if (films.size() < 2) return;
  std::vector<Pair> pairs;
  const std::map<Pair, double> laid = MeasureLaid(films);
  for (const auto& [pair, size] : laid) {
    const auto back = laid.find({pair.second, pair.first});
    if (back == laid.end() || size > back->second) pairs.push_back(pair);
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
