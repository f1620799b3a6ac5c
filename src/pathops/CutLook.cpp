#include "pathops/CutLook.h"

#include "document/objects/EffectSettings.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/ObjectStyle.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObject.h"
#include "document/objects/VyrnObjectWeedBox.h"
#include "draw/VyrnGradient.h"
#include "geometry/Lines.h"
#include "geometry/Polyline.h"
#include "pathops/Inputs.h"

// Hand-drawn shapes often end a little beside their start.
static bool RunsAround(const CZR_VyrnPath& path) {
  constexpr double kGap = 0.05;  // of the path's length
  return path.GetPointCount() > 2 &&
         ZR_Distance(path.GetFirstPoint()->position, path.GetLastPoint()->position) < kGap * path.GetLength();
}

static bool IsCut(const CZR_VyrnObject& object) { return object.GetOwn(Attributes::CutDrawType) == CutDrawType::Cut; }
bool ZR_IsDrawn(const CZR_VyrnObject& object) { return object.GetOwn(Attributes::CutDrawType) == CutDrawType::Draw; }

// Rhinestones, and nodes that are pierced, are single holes. What clips a picture has a fill that nobody sees.
static bool IsOutline(const CZR_VyrnObject& object) {
  const EffectPtr& effect = object.GetOwn(Attributes::Effect);
  const CZR_VyrnPathList& outline = object.GetRenderPathList(RenderFlags::All);
  return !object.IsGroup() && object.GetKind() != ObjectKind::Image && object.GetKind() != ObjectKind::Dash &&
         (IsCut(object) || ZR_IsDrawn(object)) && object.GetOwn(Attributes::Compositing) == Compositing::Normal &&
         !ZR_GetGroupClippedBy(object) && (!effect || effect->GetLook() == EffectLook::Areas) &&
         !ZR_IsWeeding(object) && outline.HasDrawablePath() && ZR_IsInReach(outline) &&
         std::ranges::none_of(outline.GetPaths(), &CZR_VyrnPath::pierce);
}

// Whether an open path has an area. A straight line has none, though its file may give it a fill.
static bool CanBeFilled(const CZR_VyrnPath& path) {
  constexpr double kThin = 0.4;  // units, a tenth of a millimetre
  const std::vector<Point> points = path.Flatten({.step = 5});
  return std::ranges::any_of(points,
                             [&](Point at) { return ZR_DistanceToSegment(at, points.front(), points.back()) > kThin; });
}

bool ZR_IsSeenArea(const CZR_VyrnObject& object) {
  return ZR_HasVisibleFill(object) && IsOutline(object) &&
         std::ranges::all_of(object.GetRenderPathList(RenderFlags::All).GetPaths(), [&object](const auto& path) {
           return path->IsClosed() || (object.GetOwn(Attributes::FillsOpen) && CanBeFilled(*path));
         });
}

// Lines that the pen has drawn have a fill, too, which open paths do not show.
bool ZR_IsSeenLine(const CZR_VyrnObject& object) {
  return ZR_HasVisibleStroke(object) && IsOutline(object) && !ZR_IsSeenArea(object);
}

bool ZR_IsCutArea(const CZR_VyrnObject& object) { return IsCut(object) && ZR_IsSeenArea(object); }
bool ZR_IsCutLine(const CZR_VyrnObject& object) { return IsCut(object) && ZR_IsSeenLine(object); }

bool ZR_HasOpenSide(const CZR_VyrnObject& area) {
  return std::ranges::any_of(area.GetRenderPathList(RenderFlags::All).GetPaths(),
                             [](const auto& path) { return !path->IsClosed() && !RunsAround(*path); });
}

bool ZR_IsConvex(const CZR_VyrnObject& shape) {
  const auto paths = shape.GetRenderPathList(RenderFlags::All).GetPaths();
  if (paths.size() != 1) return false;
  std::vector<Point> corners;
  std::ranges::transform(paths[0]->GetPoints(), std::back_inserter(corners), &CZR_VyrnPathPoint::position);
  const CZR_PolygonClass kind = ClassifyPolygonConvexity(corners);
  return kind != CZR_PolygonClass::NotConvex && kind != CZR_PolygonClass::FoldedLine;
}

bool ZR_IsOpaque(const CZR_VyrnObject& area) {
  if (area.GetOwn(Attributes::FillAlpha) != 1) return false;
  const GradientPtr& gradient = area.GetOwn(Attributes::Gradient);
  const FillType type = area.GetOwn(Attributes::FillType);
  return type == FillType::Color ||
         (type == FillType::Gradient && gradient &&
          std::ranges::all_of(gradient->GetStops(), [](const auto& stop) { return stop.m_fOpacity == 1; }));
}

std::optional<unsigned> ZR_GetOnlyColor(const CZR_VyrnObject& area) {
  if (!ZR_IsOpaque(area) || area.GetOwn(Attributes::FillType) != FillType::Color) return std::nullopt;
  return area.GetOwn(Attributes::FillColor).GetPacked();
}

bool ZR_HasLineOfItsOwn(const CZR_VyrnObject& area) {
  return ZR_HasVisibleStroke(area) && area.GetOwn(Attributes::StrokeColor) != area.GetOwn(Attributes::FillColor);
}
