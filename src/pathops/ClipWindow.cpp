#include "pathops/ClipWindow.h"

#include <cmath>

#include "document/verbs/Grouping.h"
#include "geometry/Boxes.h"
#include "pathops/ClipperBridge.h"
#include "pathops/Crop.h"

namespace {

Point InUnits(ClipperLib::IntPoint at) { return {double(at.X) / kClipperScale, double(at.Y) / kClipperScale}; }

// Open outlines clip as if they were closed. A mask's strokes show things, too, but have no area.
std::optional<IntPolygons> ReadArea(const CZR_VyrnObject& group) {
  const bool isMask = group.GetOwn(Attributes::ClipMode) == int(ClipMode::Mask);
  IntPolygons all;
  for (const CZR_VyrnObject* const piece : ZR_GetPieces(*group.GetChildren().back())) {
    if (!piece->IsVisible()) continue;
    std::optional<IntFigure> figure = ClipperBridge::Read(*piece);
    if (!figure || (isMask && !piece->HasVisibleFill())) return std::nullopt;
    std::ranges::move(figure->open, std::back_inserter(figure->closed));
    auto united = ClipperBridge::Clip(all, figure->closed, BoolOp::Union, ClipperBridge::Filled::EvenOdd);
    if (!united) return std::nullopt;
    all = std::move(*united);
  }
  return all;
}

std::optional<IntFigure> PartsInside(const CZR_VyrnPathList& paths, bool areFilled, const IntFigure& area) {
  std::optional<IntFigure> figure = ClipperBridge::Read(paths);
  if (!figure || figure->IsEmpty()) return figure;
  if (!areFilled) {
    for (IntPolygon& ring : std::exchange(figure->closed, {})) {
      ring.push_back(ring.front());
      figure->open.push_back(std::move(ring));
    }
  }
  return ClipperBridge::Combine(*figure, area, BoolOp::Intersection);
}

}  // namespace

ClipWindow::ClipWindow(const CZR_VyrnObject& group) {
  if (std::optional<IntPolygons> area = ReadArea(group); area && !area->empty())
    m_area = std::make_unique<IntFigure>(std::move(*area));
}

ClipWindow::~ClipWindow() = default;

bool ClipWindow::Contains(Point units) const {
  const ClipperLib::IntPoint at(std::llround(units.x * kClipperScale), std::llround(units.y * kClipperScale));
  return std::ranges::count_if(m_area->closed, [at](const IntPolygon& ring) { return PointInPolygon(at, ring); }) % 2;
}

// What touches the edge from within, as a design does the frame that it was saved with, is inside.
ClipWindow::Side ClipWindow::SideOf(const CZR_DoubleRect& box) const {
  constexpr double kRounding = 0.02;
  const double x = std::min(kRounding, box.Width() / 2), y = std::min(kRounding, box.Height() / 2);
  const CZR_DoubleRect inner{box.left + x, box.top + y, box.right - x, box.bottom - y};
  for (const IntPolygon& ring : m_area->closed) {
    ClipperLib::IntPoint from = ring.back();
    for (const ClipperLib::IntPoint to : ring) {
      if (inner.Overlaps(ZR_BoxBetween(InUnits(from), InUnits(to)))) return Side::NearEdge;
      from = to;
    }
  }
  return Contains(box.Center()) ? Side::Inside : Side::Outside;
}

std::optional<ObjectPtr> ClipWindow::Clip(const CZR_VyrnObject& leaf) const {
  const CZR_VyrnPathList& outline = leaf.GetRenderPathList(RenderFlags::All);
  if (!m_area || !ZR_IsInReach(outline) || SideOf(outline.GetCurveBounds()) == Side::Inside) return std::nullopt;

  const ObjectPtr whole = ZR_NewShape();
  ZR_AddOutline(leaf, *whole);
  CZR_VyrnPathList kept, crossing;  // the former keep their curves
  for (const auto& path : whole->GetPathList().GetPaths()) {
    const Side side = SideOf(path->GetCurveBounds());
    if (side == Side::NearEdge && path->pierce) {
      ZR_AddHolesInside(
          *path, [this](Point at) { return Contains(at); }, kept);
    } else if (side != Side::Outside) {
      (side == Side::Inside ? kept : crossing).AddPath(path->Clone());
    }
  }
  const std::optional<IntFigure> parts = PartsInside(crossing, leaf.HasVisibleFill(), *m_area);
  if (!parts) return std::nullopt;
  ObjectPtr shape = parts->IsEmpty() ? ZR_NewShape() : ClipperBridge::NewShape(*parts, true, {});
  for (const auto& path : shape->GetPathList().GetPaths()) path->CloseIfEndsMeet();
  kept.MovePathsTo(shape->GetPathList());
  if (shape->GetPathList().GetPaths().empty()) return nullptr;
  shape->MergeDataIds(leaf);
  ZR_CopyLook(leaf, *shape, CopyFlags::Stroke | CopyFlags::Fill);
  ZR_CutAsPartOf(leaf, *shape);
  return shape;
}
