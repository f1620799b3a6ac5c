/*
 * Finds the anchor, handle or segment under the pointer by measuring against the drawn outline,
 * and selects anchors by area. A page search runs the object test over the selection first and,
 * only when that hits nothing, over the objects that touch a box around the point. Points stay in
 * inches until the object test scales them, so callers must not scale them before.
 */
#include "document/picking/NodePicking.h"

#include "document/VyrnPage.h"
#include "document/objects/ObjectEffects.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObject.h"
#include "document/selection/Editable.h"
#include "geometry/Boxes.h"
#include "geometry/Lines.h"
#include "geometry/PageUnits.h"

namespace {

// Units. A node is taken within its marker, a segment from at least as far as its line is seen.
double GetNodeReach(double zoom) { return 6.5 / zoom; }
// From a zoom of about 1.05 on the floor of 1.9 units holds. At zoom 4 a segment is thus reached
// from 1.9 units but a node from 1.625 only, which is why GetReach takes the larger of both.
double GetSegmentReach(double zoom) { return std::max(1.9, 2 / zoom); }
double GetReach(double zoom) { return std::max(GetNodeReach(zoom), GetSegmentReach(zoom)); }

// On a closed path the first and last anchors count as one seam, so it is enough that either is
// selected. Null gives false.
bool IsSelected(const CZR_VyrnPathPoint* anchor) {
  if (!anchor || anchor->selected) return anchor;
  const CZR_VyrnPath& path = *anchor->GetPath();
  const bool isSeam = path.IsClosed() && (anchor->IsFirst() || anchor->IsLast());
  return isSeam && (path.GetFirstPoint()->selected || path.GetLastPoint()->selected);
}

// Handles of a curve can be picked while they are shown: one end of the curve is selected. A handle that lies on its
// anchor cannot, or it would be picked in place of the anchor.
bool CanBePicked(const CZR_VyrnPathPoint& node) {
  if (node.IsAnchor()) return true;
  const CZR_VyrnPathPoint *before = node.GetPreviousAnchor(), *after = node.GetNextAnchor();
  // A handle belongs to the anchor directly beside it: of the two handles of a curve, the first
  // has its own anchor before it, the second after it.
  const CZR_VyrnPathPoint* const own = before == node.GetPrevious() ? before : after;
  return own && own->position != node.position && (IsSelected(before) || IsSelected(after));
}

std::optional<CZR_VyrnNodeHit> FindNearest(std::span<CZR_VyrnObject* const> objects, Point at, double zoom) {
  std::optional<CZR_VyrnNodeHit> best;
  // False sorts before true, so a node 5 units away beats a segment 1 unit away. On a tie the
  // earlier object stays.
  const auto rank = [](const CZR_VyrnNodeHit& hit) { return std::pair(!hit.node, hit.distance); };  // nodes first
  for (CZR_VyrnObject* object : ZR_GetNodeObjects(objects)) {
    const std::optional<CZR_VyrnNodeHit> hit = ZR_HitTestObjectNodes(*object, at, zoom);
    if (hit && (!best || rank(*hit) < rank(*best))) best = hit;
  }
  return best;
}

}  // namespace

std::optional<CZR_VyrnNodeHit> ZR_HitTestObjectNodes(CZR_VyrnObject& object, Point at, double zoom) {
  at = at * kUnitsPerInch;
  const CZR_VyrnPathList& outline = object.GetRenderPathList(RenderFlags::Style);
  const CZR_DoubleRect around = ZR_BoxAround(at, GetNodeReach(zoom));
  if (object.IsLocked() || !outline.GetNodeBounds().Overlaps(ZR_BoxAround(at, GetReach(zoom)))) return std::nullopt;
  // Starting with the reach as the distance keeps out nodes in the corners of the square box,
  // which lie up to 1.41 times as far away.
  CZR_VyrnNodeHit hit{&object, nullptr, std::nullopt, GetNodeReach(zoom)};
  for (CZR_VyrnPathPoint* node :
       outline.CollectPointsInRect(around, ZR_IsBlackout(object) ? PointSearch::SkipInner : PointSearch::All)) {
    const double distance = ZR_Distance(at, node->position);
    if (distance < hit.distance && CanBePicked(*node)) hit = {&object, node, std::nullopt, distance};
  }
  if (hit.node) return hit;
  const std::optional<CZR_VyrnPathHit> line = outline.FindNearestHit(
      at, GetSegmentReach(zoom), ZR_IsBlackout(object) ? PathHitFlags::SkipInner : PathHitFlags::None);
  if (!line) return std::nullopt;
  return CZR_VyrnNodeHit{&object, nullptr, line->segment, line->distance};
}

std::optional<CZR_VyrnNodeHit> ZR_HitTestPageNodes(CZR_VyrnPage& page, Point at, double zoom) {
  if (const auto hit = FindNearest(page.GetSelection().GetObjects(), at, zoom)) return hit;
  CZR_VyrnSelection near;
  // The area is wanted in inches, so the reach is divided back from units. The hits go to a local
  // list, and the page's selection stays as it is.
  page.SelectObjectsInArea(near, ZR_BoxAround(at, GetReach(zoom) / kUnitsPerInch), PickFlags::Touching);
  return FindNearest(near.GetObjects(), at, zoom);
}

void ZR_SelectNodes(CZR_VyrnPage& page, const std::optional<CZR_DoubleRect>& area) {
  constexpr CZR_DoubleRect kAll = ZR_BoxAround({}, 1e300);
  CZR_VyrnSelection& selection = page.GetSelection();
  selection.Clear();
  if (!area) page.SelectAll();  // also what has no nodes, as pictures
  CZR_VyrnObject* const root = &page.GetRoot();
  std::vector<CZR_VyrnObject*> owners;
  for (CZR_VyrnObject* object : ZR_GetNodeObjects({&root, 1})) {
    const auto anchors =
        object->GetRenderPathList(RenderFlags::Style)
            .CollectPointsInRect(
                area ? ZR_ScaledBox(*area, kUnitsPerInch) : kAll,
                PointSearch::AnchorsOnly | (ZR_IsBlackout(*object) ? PointSearch::SkipInner : PointSearch::All));
    for (CZR_VyrnPathPoint* anchor : anchors) selection.GetNodes().AddNode(*object, *anchor, NodePick::None);
    if (!anchors.empty()) owners.push_back(&ZR_GetSelectedFor(*object));
  }
  selection.Add(owners);
}

// An object that carries a text must have a parent, as that is dereferenced here.
CZR_VyrnObject& ZR_GetSelectedFor(CZR_VyrnObject& object) {
  return ZR_CarriesText(object) ? *object.GetParent() : object;
}
