#include "formats/postscript/JoinedPaints.h"

#include "document/objects/VyrnObject.h"
#include "document/style/VyrnStrokePattern.h"
#include "geometry/Boxes.h"
#include "geometry/Lines.h"

namespace {

bool IsOnlyFilled(const CZR_VyrnObject& object) {
  return object.GetKind() == ObjectKind::Shape && object.GetOwn(Attributes::FillType) != FillType::None &&
         object.GetOwn(Attributes::StrokeType) == StrokeType::None;
}
bool IsOnlyStroked(const CZR_VyrnObject& object) {
  return object.GetKind() == ObjectKind::Shape && object.GetOwn(Attributes::FillType) == FillType::None &&
         object.GetOwn(Attributes::StrokeType) != StrokeType::None;
}

using Points = std::span<const CZR_VyrnPathPoint* const>;

bool IsNear(const CZR_VyrnPathPoint* a, const CZR_VyrnPathPoint* b) {
  constexpr double kRounding = 0.05;  // units
  return a->IsAnchor() == b->IsAnchor() && ZR_IsNear(a->position, b->position, kRounding);
}

// The points of a path without those that only close it: word processors have one more in the area than in the line.
Points GetRound(const CZR_VyrnPath& path) {
  Points points = path.GetPoints();
  while (points.size() > 1 && IsNear(points.front(), points.back())) points = points.first(points.size() - 1);
  return points;
}

// Whether two paths have the same points. Closed ones may begin at different points, and run in opposite directions.
bool IsSame(const CZR_VyrnPath& a, const CZR_VyrnPath& b) {
  constexpr int kMostStarts = 4;  // more would take too long where many points lie on each other
  const Points points = GetRound(a), others = GetRound(b);
  const std::size_t count = points.size();
  if (count == 0 || count != others.size()) return false;
  if (std::ranges::equal(points, others, IsNear)) return true;
  if (!a.IsClosed() || !b.IsClosed()) return false;
  int starts = 0;
  for (std::size_t start = 0; start < count && starts < kMostStarts; ++start) {
    if (!IsNear(points[0], others[start])) continue;
    ++starts;
    bool forwards = true, backwards = true;
    for (std::size_t i = 0; i < count && (forwards || backwards); ++i) {
      forwards = forwards && IsNear(points[i], others[(start + i) % count]);
      backwards = backwards && IsNear(points[i], others[(start + count - i) % count]);
    }
    if (forwards || backwards) return true;
  }
  return false;
}

bool IsSame(const CZR_VyrnPathList& a, const CZR_VyrnPathList& b) {
  return std::ranges::equal(a.GetPaths(), b.GetPaths(),
                            [](const auto& path, const auto& other) { return IsSame(*path, *other); });
}

void TakeFill(CZR_VyrnObject& shape, const CZR_VyrnObject& from) {
  const auto take = [&](const auto& attribute) { shape.SetOwn(attribute, from.GetOwn(attribute)); };
  take(Attributes::FillType);
  take(Attributes::FillColor);
  take(Attributes::FillAlpha);
  take(Attributes::Gradient);
  take(Attributes::Compositing);
}

// Makes one object of an area and its line, which programs paint one after the other. False: they stay two objects.
bool Join(CZR_VyrnObject& below, CZR_VyrnObject& above) {
  const bool fillsFirst = IsOnlyFilled(below) && IsOnlyStroked(above);
  if (!fillsFirst && !(IsOnlyStroked(below) && IsOnlyFilled(above))) return false;
  if (below.GetOwn(Attributes::CutDrawType) != above.GetOwn(Attributes::CutDrawType) ||
      !IsSame(below.GetPathList(), above.GetPathList()))
    return false;
  const DashPtr& dashes = above.GetOwn(Attributes::DashPattern);
  // One object cannot look like both: its line lies above its fill, and if it is dashed, there is no fill.
  if (!fillsFirst || (dashes && !dashes->IsSolid())) {
    CZR_VyrnObject& area = fillsFirst ? below : above;
    area.SetOwn(Attributes::CutDrawType, CutDrawType::PrintCutPrint);  // its line is cut already
    return false;
  }
  TakeFill(above, below);
  if (above.GetOwn(Attributes::Name).empty()) above.SetOwn(Attributes::Name, below.GetOwn(Attributes::Name));
  above.SetOwn(Attributes::FillRule, below.GetOwn(Attributes::FillRule));
  const auto isOpen = [](const auto& path) { return !path->IsClosed(); };
  above.SetOwn(Attributes::FillsOpen, std::ranges::any_of(above.GetPathList().GetPaths(), isOpen));
  return true;
}

}  // namespace

void ZR_JoinPaints(std::vector<ObjectPtr>& objects) {
  std::vector<ObjectPtr> joined;
  for (ObjectPtr& object : objects) {
    if (!joined.empty() && Join(*joined.back(), *object)) joined.pop_back();
    joined.push_back(std::move(object));
  }
  objects = std::move(joined);
}

bool ZR_TakeFullClip(CZR_VyrnObject& outline, const CZR_VyrnObject& content) {
  constexpr double kRounding = 0.5;  // units
  const auto& paths = content.GetPathList().GetPaths();
  const bool isBox = IsOnlyFilled(content) && paths.size() == 1 && paths[0]->GetPoints().size() == 5 &&
                     std::ranges::all_of(paths[0]->GetPoints(), [&](const CZR_VyrnPathPoint* node) {
                       const CZR_DoubleRect& box = content.GetBounds();
                       return node->IsAnchor() && (node->position.x == box.left || node->position.x == box.right) &&
                              (node->position.y == box.top || node->position.y == box.bottom);
                     });
  if (!isBox || !ZR_Inset(content.GetBounds(), -kRounding).Contains(outline.GetBounds())) return false;
  TakeFill(outline, content);
  outline.SetOwn(Attributes::Name, content.GetOwn(Attributes::Name));
  outline.SetOwn(Attributes::CutDrawType, content.GetOwn(Attributes::CutDrawType));
  outline.SetOwn(Attributes::StrokeType, StrokeType::None);
  return true;
}
