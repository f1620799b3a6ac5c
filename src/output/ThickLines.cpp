#include "output/ThickLines.h"

#include <algorithm>
#include <optional>
#include <set>

#include "document/objects/ObjectCollect.h"
#include "document/objects/VyrnObject.h"
#include "geometry/BoxTree.h"
#include "geometry/Boxes.h"
#include "geometry/PageUnits.h"
#include "geometry/Polyline.h"
#include "output/CutResult.h"
#include "pathops/CutLook.h"

namespace {

using Objects = std::vector<CZR_VyrnObject*>;

bool IsThickLine(const CZR_VyrnObject& object) {
  constexpr double kThick = kUnitsPerInch / 25.4;  // 1 mm
  return object.GetOwn(Attributes::StrokeType) == StrokeType::Color &&
         object.GetOwn(Attributes::StrokeWidth) >= kThick && (ZR_IsCutLine(object) || ZR_IsCutArea(object));
}

class Fills {
 public:
  explicit Fills(std::span<CZR_VyrnObject* const> shapes) {
    std::vector<CZR_DoubleRect> boxes;
    for (const CZR_VyrnObject* const shape : shapes) {
      if (ZR_HasVisibleFill(*shape))
        m_shapes.push_back({shape, shape->GetBounds()}), boxes.push_back(shape->GetBounds());
    }
    m_tree.emplace(boxes);
  }

  // By the color on which it lies.
  bool HideLine(const CZR_VyrnObject& line) {
    return std::ranges::all_of(ZR_ListCutPaths(std::array{&line}), [&](const CutPath& each) {
      const std::vector<Point> points = each.path->Flatten({.step = 5, .splitLines = true});
      const CZR_VyrnObject* const under = FindInnermost(points[points.size() / 2], line);
      return under && under->GetOwn(Attributes::FillType) == FillType::Color &&
             under->GetOwn(Attributes::FillColor) == line.GetOwn(Attributes::StrokeColor);
    });
  }

 private:
  struct Shape {
    const CZR_VyrnObject* object;
    CZR_DoubleRect box;
    std::vector<std::vector<Point>> rings{};  // once it was asked for

    bool Holds(Point at) {
      if (rings.empty()) {
        for (const CutPath& each : ZR_ListCutPaths(std::array{object})) rings.push_back(each.path->Flatten({}));
      }
      return std::ranges::count_if(rings, [at](const auto& ring) { return ZR_PolygonContains(ring, at); }) % 2;
    }
  };

  const CZR_VyrnObject* FindInnermost(Point at, const CZR_VyrnObject& line) {
    std::vector<std::size_t> found = m_tree->FindOverlapping(ZR_BoxAround(at, 0));
    std::ranges::sort(found, {}, [this](std::size_t i) { return m_shapes[i].box.Width() * m_shapes[i].box.Height(); });
    const auto its = std::ranges::find_if(
        found, [&](std::size_t i) { return m_shapes[i].object != &line && m_shapes[i].Holds(at); });
    return its == found.end() ? nullptr : m_shapes[*its].object;
  }

  std::vector<Shape> m_shapes{};
  std::optional<BoxTree> m_tree{};
};

std::set<long> FindToolsOfEdges(std::span<CZR_VyrnObject* const> objects) {
  std::set<long> tools;
  for (CZR_VyrnObject* const object : objects) {
    const std::vector<CutPath> paths = ZR_ListCutPaths({&object, 1});
    if (std::ranges::any_of(paths, [](const CutPath& each) { return each.path->IsClosed() && !each.path->pierce; }))
      tools.insert(object->GetTool().value);
  }
  return tools.empty() ? std::set<long>{0} : tools;
}

}  // namespace

Objects ZR_FindThickLines(std::span<CZR_VyrnObject* const> objects) {
  Objects thick;
  std::ranges::copy_if(objects, std::back_inserter(thick), [](const auto* each) { return IsThickLine(*each); });
  if (thick.empty()) return thick;
  const std::set<long> tools = FindToolsOfEdges(objects);
  Fills fills(objects);
  std::erase_if(thick,
                [&](const auto* each) { return !tools.contains(each->GetTool().value) || fills.HideLine(*each); });
  return thick;
}
