#include "pathops/ClipWindow.h"

#include <cmath>

#include "document/objects/EffectSettings.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/ObjectEffects.h"
#include "document/objects/ObjectFamily.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/ObjectStyle.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObject.h"
#include "document/verbs/Grouping.h"
#include "geometry/Boxes.h"
#include "geometry/Lines.h"
#include "pathops/Crop.h"
#include "pathops/DrawnCurves.h"
#include "pathops/NearParts.h"

namespace {

constexpr double kRounding = 0.02, kRunsAlong = 1;  // units

enum class Side { Inside, Outside, Both };

Point InUnits(ClipperLib::IntPoint at) { return {double(at.X) / kClipperScale, double(at.Y) / kClipperScale}; }

// A mask shows what lies behind it, but where something in it is black.
bool Hides(const CZR_VyrnObject& leaf) {
  return leaf.GetOwn(Attributes::FillType) == FillType::Color && leaf.GetOwn(Attributes::FillAlpha) == 1 &&
         leaf.GetOwn(Attributes::FillColor) == CZR_Color(StandardColor::Black);
}

// Open outlines clip as if they were closed. A mask's strokes show things, too, but have no area.
std::optional<IntPolygons> ReadArea(const CZR_VyrnObject& group) {
  const bool isMask = group.GetOwn(Attributes::ClipMode) == ClipMode::Mask;
  std::vector<IntPolygons> areas;
  bool hasBlack = false;
  ObjectList leaves;
  constexpr bool kVisibleOnly = true, kUnlockedOnly = false;
  ZR_CollectLeaves(*group.GetChildren().back(), leaves, kVisibleOnly, kUnlockedOnly);
  std::erase_if(leaves, [](const auto* leaf) { return ZR_CarriesText(*leaf) || leaf->GetPathCount() == 0; });
  for (const CZR_VyrnObject* const leaf : leaves) {
    std::optional<IntFigure> figure = ClipperBridge::Read(*leaf);
    if (!figure || (isMask && !ZR_HasVisibleFill(*leaf))) return std::nullopt;
    std::ranges::move(figure->open, std::back_inserter(figure->closed));
    if (!isMask || !Hides(*leaf)) {
      areas.push_back(std::move(figure->closed));
      continue;
    }
    hasBlack = true;
    for (IntPolygons& area : areas) {
      std::optional<IntPolygons> left =
          ClipperBridge::Clip(area, figure->closed, BoolOp::Difference, ClipperBridge::Filled::EvenOdd);
      if (!left) return std::nullopt;
      area = std::move(*left);
    }
  }
  if (areas.empty()) return IntPolygons();  // nothing shows through a hidden shape
  // With an empty area beside it, the crossings of a single area are resolved, too.
  areas.emplace_back();
  std::optional<IntPolygons> all = ClipperBridge::Unite(areas);
  // Black may leave an empty window, through which nothing shows. But what never had an area, as a straight line, has
  // no edge to clip by.
  const bool hasNoEdge = all && all->empty() && !hasBlack;
  return hasNoEdge ? std::nullopt : std::move(all);
}

bool Contains(const IntPolygons& rings, Point units) {
  const ClipperLib::IntPoint at(std::llround(units.x * kClipperScale), std::llround(units.y * kClipperScale));
  return std::ranges::count_if(rings, [at](const IntPolygon& ring) { return PointInPolygon(at, ring); }) % 2;
}

// Holes for stones are cut whole or not at all: half a hole holds no stone. What an earlier clip has left of them is a
// plain outline, though it still has their effect.
bool IsOfStones(const CZR_VyrnObject& leaf) {
  const EffectPtr& effect = leaf.GetOwn(Attributes::Effect);
  return effect && effect->GetLook() == EffectLook::Stones && (leaf.GetEffectObject() || !leaf.GetParent());
}

bool IsInside(const CZR_VyrnPath& stone, const IntPolygons& rings) {
  return std::ranges::all_of(stone.Flatten({.step = 1}), [&rings](Point at) { return Contains(rings, at); });
}

bool Crosses(Point from, Point to, const CZR_DoubleRect& box) {
  const Point way = to - from;
  const double reach = (std::abs(way.x) * box.Height() + std::abs(way.y) * box.Width()) / 2;
  return box.Overlaps(ZR_BoxBetween(from, to)) && std::abs(ZR_Cross(way, box.Center() - from)) <= reach;
}

// A box that touches the window's edge from within is inside: designs are often saved with a frame that just fits them.
Side SideOf(const CZR_DoubleRect& box, const IntPolygons& rings) {
  const double x = std::min(kRounding, box.Width() / 2), y = std::min(kRounding, box.Height() / 2);
  const CZR_DoubleRect inner{box.left + x, box.top + y, box.right - x, box.bottom - y};
  for (const IntPolygon& ring : rings) {
    ClipperLib::IntPoint from = ring.back();
    for (const ClipperLib::IntPoint to : ring) {
      if (Crosses(InUnits(from), InUnits(to), inner)) return Side::Both;
      from = to;
    }
  }
  return Contains(rings, box.Center()) ? Side::Inside : Side::Outside;
}

// Gives the parts of the paths that lie in the window. Lines that run along its edge are half seen, and count as
// inside, as shapes do. Other lines end at the edge itself.
std::optional<IntFigure> PartsInside(const CZR_VyrnPathList& paths, bool areFilled, bool byWinding,
                                     const IntFigure& area) {
  std::optional<IntFigure> figure = ClipperBridge::Read(paths);
  if (!figure || figure->IsEmpty()) return figure;
  if (areFilled && byWinding && !ClipperBridge::ResolveWinding(*figure)) return std::nullopt;
  if (!areFilled) figure = {{}, ClipperBridge::AsLines(std::move(*figure))};
  std::optional<IntFigure> parts = ClipperBridge::Combine(*figure, area, BoolOp::Intersection);
  if (areFilled || !parts) return parts;
  const std::optional<IntFigure> grown = ClipperBridge::Grow(area, {.distance = kRounding * kClipperScale});
  std::optional<IntFigure> more = grown ? ClipperBridge::Combine(*figure, *grown, BoolOp::Intersection) : std::nullopt;
  if (!more) return parts;
  const double longer = ClipperBridge::LengthOf(more->open) - ClipperBridge::LengthOf(parts->open);
  return longer > kRunsAlong * kClipperScale ? more : parts;
}

}  // namespace

ClipWindow::ClipWindow(const CZR_VyrnObject& group) : m_rings(ReadArea(group)) {}

bool ClipWindow::IsFilledBy(const CZR_VyrnObject& leaf) const {
  constexpr double kSlivers = 1e-3;  // of the window
  const CZR_DoubleRect reach = ZR_Inset(leaf.GetRenderPathList(RenderFlags::All).GetCurveBounds(), -kRounding);
  if (!m_rings || !reach.Contains(ZR_ScaledBox(ZR_UniteBoxes(*m_rings, ClipperBridge::BoxOf), 1 / kClipperScale)))
    return false;
  const std::optional<IntFigure> figure = ClipperBridge::Read(leaf);
  if (!figure) return false;
  const std::optional<IntPolygons> rest =
      ClipperBridge::Clip(*m_rings, figure->closed, BoolOp::Difference, ClipperBridge::Filled::EvenOdd);
  return rest && ClipperBridge::AreaOf(*rest) < kSlivers * ClipperBridge::AreaOf(*m_rings);
}

void ClipWindow::Sort(const CZR_VyrnPathList& paths, bool areStones, bool byWinding, CZR_VyrnPathList& kept,
                      CZR_VyrnPathList& crossing) const {
  for (const auto& path : paths.GetPaths()) {
    const CZR_DoubleRect& box = path->GetCurveBounds();
    const Side side = SideOf(box, ZR_GetNear(*m_rings, box));
    if (side == Side::Both && path->pierce) {
      const auto isInside = [&](Point at) { return Contains(ZR_GetNear(*m_rings, ZR_BoxAround(at, 0)), at); };
      ZR_AddHolesInside(*path, isInside, kept);
    } else if (side == Side::Both && areStones) {
      if (IsInside(*path, ZR_GetNear(*m_rings, box))) kept.AddPath(path->Clone());
    } else if (side != Side::Outside) {
      (side == Side::Inside && !byWinding ? kept : crossing).AddPath(path->Clone());
    }
  }
}

std::optional<ObjectPtr> ClipWindow::Clip(const CZR_VyrnObject& leaf, bool asArea, RenderFlags read) const {
  const CZR_VyrnPathList& outline = leaf.GetRenderPathList(read);
  if (!m_rings || !ZR_IsInReach(outline)) return std::nullopt;
  const CZR_DoubleRect& box = outline.GetCurveBounds();
  if (SideOf(box, ZR_GetNear(*m_rings, box)) == Side::Inside) return std::nullopt;

  const ObjectPtr whole = ZR_NewShape();
  ZR_AddOutline(leaf, *whole, read);
  const bool areStones = HasAny(read, RenderFlags::Effects) && IsOfStones(leaf);
  const bool byWinding = asArea && ZR_FillsByWinding(leaf, read);  // then what a path fills depends on all paths
  CZR_VyrnPathList kept, crossing;
  Sort(whole->GetPathList(), areStones, byWinding, kept, crossing);
  const std::optional<IntFigure> parts = PartsInside(crossing, asArea, byWinding, {ZR_GetNear(*m_rings, box)});
  if (!parts) return std::nullopt;
  ObjectPtr shape =
      leaf.GetKind() == ObjectKind::Dash ? leaf.CreateInstance() : ZR_NewShape();  // cutters ask for dashes
  std::optional<DrawnCurves> curves;
  // If so, even paths that lie within the window were clipped with the others, as lines: they get their curves back.
  if (byWinding) curves.emplace(PieceList{&leaf}, read);
  if (const ObjectPtr cut = ClipperBridge::NewShape(*parts, true, {}, curves ? &*curves : nullptr))
    cut->GetPathList().MovePathsTo(shape->GetPathList());
  for (const auto& path : shape->GetPathList().GetPaths()) path->CloseIfEndsMeet();
  kept.MovePathsTo(shape->GetPathList());
  if (shape->GetPathList().GetPaths().empty()) return nullptr;
  ZR_MergeDataIds(*shape, leaf);
  ZR_CopyLook(leaf, *shape, read == kOutlineOfRemains ? kLookOfRemains : kLookAndName);
  ZR_CopyFillingTo(*whole, *shape, RenderFlags::None);
  if (byWinding) shape->SetOwn(Attributes::FillRule, FillRule::EvenOdd);  // the parts cross nothing
  ZR_CutAsPartOf(leaf, *shape);
  return shape;
}

const ClipWindow& SeenParts::GetWindow(const CZR_VyrnObject& group) {
  std::unique_lock lock(m_lock);
  Window& known = m_windows[&group];
  lock.unlock();  // other threads make other windows meanwhile
  const std::lock_guard making(known.making);
  return known.window ? *known.window : known.window.emplace(group);
}

std::optional<ObjectPtr> SeenParts::PartOf(const CZR_VyrnObject& outline, const CZR_VyrnObject& leaf, bool asArea,
                                           RenderFlags read) {
  const EffectPtr& effect = leaf.GetOwn(Attributes::Effect);
  if (asArea && &outline == &leaf && ZR_GoesAlongEdge(leaf) && effect->IsAmong(read)) {
    std::optional<ObjectPtr> part = Clip(leaf, leaf, true, RenderFlags::Style);
    if (!part || !*part) return part;
    (*part)->SetEffect(effect);
    // If the part has no holes, or too many, it has no object for its effect: then the holes of the whole shape are
    // clipped.
    if ((*part)->GetEffectObject()) return part;
  }
  return Clip(outline, leaf, asArea, read);
}

std::optional<ObjectPtr> SeenParts::Clip(const CZR_VyrnObject& outline, const CZR_VyrnObject& leaf, bool asArea,
                                         RenderFlags read) {
  std::optional<ObjectPtr> part;
  for (const CZR_VyrnObject* member = &leaf; member != m_top && member->GetParent(); member = member->GetParent()) {
    const CZR_VyrnObject& group = *member->GetParent();
    if (!ZR_IsClipping(group)) continue;
    if (member == group.GetChildren().back().get()) return nullptr;
    if (auto next = GetWindow(group).Clip(part ? **part : outline, asArea, read)) part = std::move(next);
    if (part && !*part) return part;
  }
  return part;
}

bool ZR_GoesAlongEdge(const CZR_VyrnObject& leaf) {
  const EffectLook look = ZR_GetEffectLook(leaf);
  return (look == EffectLook::Holes || look == EffectLook::Stones) && leaf.GetKind() != ObjectKind::Stones &&
         ZR_HasVisibleFill(leaf) && !ZR_GetGroupClippedBy(leaf);
}

PieceList ZR_GetSeenAlongEdges(const CZR_VyrnObject& group) {
  PieceList pieces;
  SeenParts seen;
  group.Walk([&](const CZR_VyrnObject& each) {
    if (!each.IsVisible()) return false;
    if (each.IsGroup() || !ZR_GoesAlongEdge(each)) return true;
    std::optional<ObjectPtr> part = seen.PartOf(each);
    if (!part) part = ZR_CopyAsSeen(each);
    if (!*part) return true;
    (*part)->SetSelected(each.IsSelected());
    pieces.Keep(std::move(*part));
    return true;
  });
  return pieces;
}
