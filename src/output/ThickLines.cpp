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
    for (const CZR_VyrnObject* const object : objects) {
      const CZR_DoubleRect box = ZR_Inset(object->GetBounds(), -object->GetOwn(Attributes::StrokeWidth) / 2);
      if (!ZR_IsFinite(box) || !(ZR_HasVisibleFill(*object) || ZR_HasThickLine(*object))) continue;
      m_objects.push_back(object);
      boxes.push_back(box);
    }
    m_tree.emplace(boxes);
  }

  // Whether a line has the color of what it lies on, all along, as a slit in a lantern has. A white window has a black
  // edge also in a black wall, and a black slash is seen on a white one.
  bool Hides(const CZR_VyrnObject& line) const {
    if (ZR_IsCutArea(line) && ZR_HasLineOfItsOwn(line)) return false;
    for (const CutPath& cut : ZR_ListCutPaths(std::array{&line})) {
      const std::vector<Point> points = cut.path->Flatten({.step = 5, .splitLines = true});
      constexpr std::size_t kParts = 8;  // of the path, tried in the middle of each
      for (std::size_t i = 0; i < kParts; ++i) {
        if (!IsGroundLike(line, points[(2 * i + 1) * points.size() / (2 * kParts)])) return false;
      }
    }
    return true;
  }

 private:
  // Whether what is seen behind the line there has its color.
  bool IsGroundLike(const CZR_VyrnObject& line, Point at) const {
    const CZR_Color color = line.GetOwn(Attributes::StrokeColor);
    std::vector<std::size_t> found = m_tree->FindOverlapping(ZR_BoxAround(at, 0));
    const auto getOrder = [this](std::size_t i) { return m_objects[i]->GetTreeOrder(); };
    std::ranges::sort(found, std::greater(), getOrder);  // front first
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
    if (std::ranges::any_of(paths, [](const CutPath& cut) { return cut.path->IsClosed() && !cut.path->pierce; }))
      tools.insert(object->GetTool().value);
  }
  return tools.empty() ? std::set<long>{0} : tools;
}

}  // namespace

std::vector<CZR_VyrnObject*> ZR_FindThickLines(std::span<CZR_VyrnObject* const> objects) {
  std::vector<CZR_VyrnObject*> thick;
  std::ranges::copy_if(objects, std::back_inserter(thick), [](const auto* object) {
    return ZR_HasThickLine(*object) && (ZR_IsCutLine(*object) || ZR_IsCutArea(*object));
  });
  if (thick.empty()) return thick;
  const Ground ground(objects);
  const std::set<long> tools = FindToolsOfEdges(objects);
  std::erase_if(thick, [&](const auto* line) { return !tools.contains(line->GetTool().value) || ground.Hides(*line); });
  return thick;
}

void ZR_LeaveOutCoveredEnds(std::vector<CZR_VyrnObject*>& objects, std::vector<ObjectPtr>& made) {
  for (CZR_VyrnObject*& object : objects) {
    if (!ZR_HasThickLine(*object)) continue;
    const std::vector<CutPath> cuts = ZR_ListCutPaths({&object, 1});
    std::vector<const CZR_VyrnPath*> closed;
    std::vector<CZR_DoubleRect> boxes;
    for (const CutPath& cut : cuts) {
      if (!cut.path->IsClosed() || !ZR_IsFinite(cut.path->GetNodeBounds())) continue;
      closed.push_back(cut.path);
      boxes.push_back(cut.path->GetNodeBounds());
    }
    const BoxTree tree(boxes);
    const auto isCovered = [&, reach = object->GetOwn(Attributes::StrokeWidth) / 2](Point at) {
      return std::ranges::any_of(tree.FindOverlapping(ZR_BoxAround(at, reach)), [&](std::size_t i) {
        return closed[i]->FindNearestHit(at, reach, PathHitFlags::None).has_value();
      });
    };
    CutPaths ends;
    for (const CutPath& cut : cuts) {
      if (!cut.path->IsClosed() && std::ranges::all_of(cut.path->Flatten({.splitLines = true}), isCovered))
        ends.insert(cut.path);
    }
    if (!ends.empty()) object = made.emplace_back(ZR_CutWithout(*object, ends)).get();
  }
}
