#include "output/PagePaper.h"

#include <unordered_set>

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/cut/CutPlan.h"
#include "document/cut/PrintedSheet.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/ObjectFamily.h"
#include "document/objects/VyrnObject.h"
#include "geometry/Boxes.h"
#include "geometry/Lines.h"
#include "geometry/VyrnPath.h"

namespace {

constexpr double kRounding = 1;  // units

// Of a rectangle, however it is turned. Empty: it is none.
std::vector<Point> FindCorners(const CZR_VyrnPath& path) {
  std::vector<Point> corners;
  for (const CZR_VyrnPathPoint* const node : path.GetPoints()) {
    const auto isThere = [node](Point corner) { return ZR_IsNear(corner, node->position, kRounding); };
    if (std::ranges::any_of(corners, isThere)) continue;
    if (corners.size() == 4) return {};
    corners.push_back(node->position);
  }
  if (corners.size() != 4) return {};
  const Point a = corners[0], b = corners[1], c = corners[2], d = corners[3];
  const bool isRectangle = ZR_IsNear(ZR_MidPoint(a, c), ZR_MidPoint(b, d), kRounding) &&
                           std::abs(ZR_Distance(a, c) - ZR_Distance(b, d)) < kRounding;
  return isRectangle ? corners : std::vector<Point>();
}

bool Covers(const std::vector<Point>& corners, const CZR_VyrnObject& object) {
  const auto isOver = [&corners](Point at) {
    bool isOn = ZR_PolygonContains(corners, at);
    for (std::size_t i = 0; i < corners.size() && !isOn; ++i)
      isOn = ZR_DistanceToSegment(at, corners[i], corners[(i + 1) % corners.size()]) < kRounding;
    return isOn;
  };
  return std::ranges::all_of(object.GetRenderPathList(RenderFlags::All).GetPaths(),
                             [&](const auto& path) { return std::ranges::all_of(path->Flatten({}), isOver); });
}

bool IsPaperOf(const CZR_VyrnObject& file, const CZR_VyrnObject& shape) {
  const auto& paths = shape.GetPathList().GetPaths();
  const bool isWhite = shape.GetKind() == ObjectKind::Shape && shape.GetOwn(Attributes::FillType) == FillType::Color &&
                       shape.GetOwn(Attributes::FillColor).IsWhite() && !ZR_HasVisibleStroke(shape);
  if (!isWhite || paths.size() != 1 || !ZR_Inset(shape.GetBounds(), -kRounding).Contains(file.GetBounds()))
    return false;
  const std::vector<Point> corners = FindCorners(*paths[0]);
  if (corners.empty()) return false;
  const bool isUpright =
      std::abs(corners[0].x - corners[1].x) < kRounding || std::abs(corners[0].y - corners[1].y) < kRounding;
  bool coversAll = true;  // turned, it leaves corners of its box free
  if (!isUpright) {
    file.Walk([&](const CZR_VyrnObject& each) {
      if (!each.IsGroup() && coversAll) coversAll = Covers(corners, each);
    });
  }
  return coversAll;
}

}  // namespace

std::vector<const CZR_VyrnObject*> ZR_FindPagePaper(const CZR_VyrnPage& page,
                                                    std::span<const CZR_VyrnObject* const> objects) {
  if (!page.prints.empty() || page.GetDocument().GetCutPlan().showsMarks || !page.GetColor().IsWhite()) return {};
  std::unordered_set<std::int64_t> places;
  bool hasOtherShapes = false;
  page.GetRoot().Walk([&](const CZR_VyrnObject& file) {
    if (!ZR_IsFromFile(file)) return true;
    std::vector<std::int64_t> papers;
    bool hasDesign = false;
    file.Walk([&](const CZR_VyrnObject& each) {
      if (each.IsGroup() || hasDesign) return;
      hasDesign = !IsPaperOf(file, each);
      hasOtherShapes |= hasDesign && each.GetKind() != ObjectKind::Image;
      if (!hasDesign) papers.push_back(each.GetTreeOrder());
    });
    if (hasDesign) places.insert(papers.begin(), papers.end());
    return false;
  });
  std::vector<const CZR_VyrnObject*> found(objects.begin(), objects.end());
  std::erase_if(found, [&places](const CZR_VyrnObject* object) { return !places.contains(object->GetTreeOrder()); });
  // Whoever hides the other layers of a card, or does not choose them, wants this one.
  if (hasOtherShapes && found.size() == objects.size()) return {};
  return found;
}
