#include "output/ThickLines.h"

#include <algorithm>
#include <set>

#include "document/objects/ObjectCollect.h"
#include "document/objects/VyrnObject.h"
#include "output/CutResult.h"
#include "pathops/CutLook.h"

using Objects = std::vector<CZR_VyrnObject*>;

static bool IsThickLine(const CZR_VyrnObject& object) {
  return object.GetOwn(Attributes::StrokeType) == StrokeType::Color &&
         object.GetOwn(Attributes::StrokeWidth) >= kThickLine && (ZR_IsCutLine(object) || ZR_IsCutArea(object));
}

// Whether a line has the color of what it lies on, as a slit in a lantern does: the smallest shape around its middle.
static bool IsHidden(const CZR_VyrnObject& line, const Objects& smallestFirst) {
  return std::ranges::all_of(ZR_ListCutPaths(std::array{&line}), [&](const CutPath& each) {
    const std::vector<Point> points = each.path->Flatten({.step = 5, .splitLines = true});
    const auto under = std::ranges::find_if(smallestFirst, [&](const CZR_VyrnObject* shape) {
      return shape != &line && ZR_HoldsPoint(*shape, points[points.size() / 2]);
    });
    return under != smallestFirst.end() && (*under)->GetOwn(Attributes::FillType) == FillType::Color &&
           (*under)->GetOwn(Attributes::FillColor) == line.GetOwn(Attributes::StrokeColor);
  });
}

static std::set<long> FindToolsOfEdges(std::span<CZR_VyrnObject* const> objects) {
  std::set<long> tools;
  for (CZR_VyrnObject* const object : objects) {
    const std::vector<CutPath> paths = ZR_ListCutPaths({&object, 1});
    if (std::ranges::any_of(paths, [](const CutPath& each) { return each.path->IsClosed() && !each.path->pierce; }))
      tools.insert(object->GetTool().value);
  }
  return tools.empty() ? std::set<long>{0} : tools;
}

Objects ZR_FindThickLines(std::span<CZR_VyrnObject* const> objects) {
  Objects thick, filled;
  std::ranges::copy_if(objects, std::back_inserter(thick), [](const auto* each) { return IsThickLine(*each); });
  if (thick.empty()) return thick;
  std::ranges::copy_if(objects, std::back_inserter(filled), [](const auto* each) { return ZR_HasVisibleFill(*each); });
  std::ranges::stable_sort(
      filled, {}, [](const CZR_VyrnObject* shape) { return shape->GetBounds().Width() * shape->GetBounds().Height(); });
  const std::set<long> tools = FindToolsOfEdges(objects);
  std::erase_if(thick,
                [&](const auto* each) { return !tools.contains(each->GetTool().value) || IsHidden(*each, filled); });
  return thick;
}
