#include "output/ThickLines.h"

#include <algorithm>
#include <optional>
#include <ranges>
#include <set>

#include "document/objects/ObjectCollect.h"
#include "document/objects/VyrnObject.h"
#include "geometry/BoxTree.h"
#include "geometry/Boxes.h"
#include "geometry/Lines.h"
#include "output/CutResult.h"
#include "pathops/CutLook.h"

bool ZR_HasThickLine(const CZR_VyrnObject& object) {
  return object.GetOwn(Attributes::StrokeType) == StrokeType::Color &&
         object.GetOwn(Attributes::StrokeWidth) >= kThickLine;
}

namespace {

// What thick lines lie on: shapes, and other thick lines.
class Ground {
 public:
  explicit Ground(std::span<CZR_VyrnObject* const> objects) {
    std::vector<CZR_DoubleRect> boxes;
    for (const CZR_VyrnObject* const each : objects) {
      const CZR_DoubleRect box = ZR_Inset(each->GetBounds(), -each->GetOwn(Attributes::StrokeWidth) / 2);
      if (!ZR_IsFinite(box) || !(ZR_HasVisibleFill(*each) || ZR_HasThickLine(*each))) continue;
      m_objects.push_back(each);
      boxes.push_back(box);
    }
    m_tree.emplace(boxes);
  }

  // A slit in a lantern has the color of what it lies on, all along. A white window has a black edge also in a black
  // wall, and a black slash is seen on a white one.
  bool Hides(const CZR_VyrnObject& line) const {
    if (ZR_IsCutArea(line) && ZR_HasLineOfItsOwn(line)) return false;
    return std::ranges::all_of(ZR_ListCutPaths(std::array{&line}), [&](const CutPath& each) {
      constexpr std::size_t kPlaces = 8;
      const std::vector<Point> points = each.path->Flatten({.step = 5, .splitLines = true});
      return std::ranges::all_of(std::views::iota(std::size_t(0), kPlaces), [&](std::size_t i) {
        return HasColorOf(line, points[(2 * i + 1) * points.size() / (2 * kPlaces)]);
      });
    });
  }

 private:
  bool HasColorOf(const CZR_VyrnObject& line, Point at) const {
    const CZR_Color color = line.GetOwn(Attributes::StrokeColor);
    std::vector<std::size_t> found = m_tree->FindOverlapping(ZR_BoxAround(at, 0));
    std::ranges::sort(found, std::greater(), [this](std::size_t i) { return m_objects[i]->GetTreeOrder(); });
    for (const std::size_t i : found) {
      const CZR_VyrnObject& other = *m_objects[i];
      if (&other == &line) continue;
      if (ZR_HasThickLine(other) && other.GetOwn(Attributes::StrokeColor) != color &&
          other.GetRenderPathList(RenderFlags::All).HitOutline(at, other.GetOwn(Attributes::StrokeWidth) / 2))
        return false;
      if (ZR_HasVisibleFill(other) && ZR_HoldsPoint(other, at))
        return other.GetOwn(Attributes::FillType) == FillType::Color && other.GetOwn(Attributes::FillColor) == color;
    }
    return false;
  }

  std::vector<const CZR_VyrnObject*> m_objects{};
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

std::vector<CZR_VyrnObject*> ZR_FindThickLines(std::span<CZR_VyrnObject* const> objects) {
  std::vector<CZR_VyrnObject*> thick;
  std::ranges::copy_if(objects, std::back_inserter(thick), [](const auto* each) {
    return ZR_HasThickLine(*each) && (ZR_IsCutLine(*each) || ZR_IsCutArea(*each));
  });
  if (thick.empty()) return thick;
  const Ground ground(objects);
  const std::set<long> tools = FindToolsOfEdges(objects);
  std::erase_if(thick, [&](const auto* each) { return !tools.contains(each->GetTool().value) || ground.Hides(*each); });
  return thick;
}
