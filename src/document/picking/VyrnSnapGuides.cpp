/*
 * Keeps the guides of a page and the edges of its objects, among which a position is looked up.
 * Guides lie in two lists, chosen by direction, in inches, and stay until they are removed. Edges
 * are in units and are collected anew by BuildFromPage, which must leave both lists sorted, as
 * FindNearestEdge relies on that.
 */
#include "document/picking/VyrnSnapGuides.h"

#include <algorithm>
#include <cmath>

#include "core/State.h"
#include "document/VyrnPage.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObject.h"
#include "geometry/Lines.h"
#include "geometry/PageUnits.h"

SnapSettings& ZR_SnapSettings() { return ZR_State<SnapSettings>(); }

CZR_VyrnGuideline* CZR_VyrnSnapGuides::AddGuide(const CZR_VyrnGuideline& guide) {
  Guides& guides = m_guides[guide.direction == CZR_VyrnGuideline::Vertical];
  if (std::ranges::any_of(guides, [&](const auto& each) { return each->at == guide.at; })) return nullptr;
  // Each guide has its own allocation, so pointers handed out stay valid while the list grows.
  return guides.emplace_back(std::make_unique<CZR_VyrnGuideline>(guide)).get();
}

std::vector<CZR_VyrnGuideline> CZR_VyrnSnapGuides::CopyGuides() const {
  std::vector<CZR_VyrnGuideline> copies;
  for (const Guides& guides : m_guides) {
    for (const auto& guide : guides) copies.push_back(*guide);
  }
  return copies;
}

bool CZR_VyrnSnapGuides::RemoveGuide(const CZR_VyrnGuideline& guide) {
  // The guide is known by its address, so a copy from CopyGuides removes nothing. The current
  // guide is reset first, as it would otherwise point to a deleted one, and the reference itself
  // is dead after the erasure.
  if (currentGuide == &guide) currentGuide = nullptr;
  Guides& guides = m_guides[guide.direction == CZR_VyrnGuideline::Vertical];
  return std::erase_if(guides, [&](const auto& each) { return each.get() == &guide; }) > 0;
}

void CZR_VyrnSnapGuides::ClearGuides(CZR_VyrnGuideline::Direction direction) {
  currentGuide = nullptr;
  m_guides[direction == CZR_VyrnGuideline::Vertical].clear();
}

void CZR_VyrnSnapGuides::ClearGuides() {
  ClearGuides(CZR_VyrnGuideline::Horizontal);
  ClearGuides(CZR_VyrnGuideline::Vertical);
}

CZR_VyrnGuideline* CZR_VyrnSnapGuides::FindGuideAt(CZR_VyrnGuideline::Direction direction, Point at,
                                                   double zoom) const {
  const double scale = kUnitsPerInch * zoom;
  for (const auto& guide : GetGuides(direction)) {
    // The distance is taken after zooming, so the reach looks the same at every zoom: at zoom 4,
    // the limit of 2 is half a unit on the page.
    const Point off = (guide->at - at) * scale;
    if (std::abs(direction == CZR_VyrnGuideline::Vertical ? off.x : off.y) < 2) return guide.get();
  }
  return nullptr;
}

void CZR_VyrnSnapGuides::SetAllGuidesLocked(bool locked) {
  for (const Guides& guides : m_guides) {
    for (const auto& guide : guides) guide->locked = locked;
  }
}

void CZR_VyrnSnapGuides::Clear() {
  m_vertical.clear();
  m_horizontal.clear();
}

void CZR_VyrnSnapGuides::BuildFromPage(const CZR_VyrnPage& page, bool skipSelected) {
  Clear();
  for (const ObjectPtr& object : page.GetRoot().GetChildren()) AddObjectEdges(*object, skipSelected);
  std::ranges::stable_sort(m_vertical, {}, &Edge::position);
  std::ranges::stable_sort(m_horizontal, {}, &Edge::position);
}

// Whether something that is dragged is in the group. Its box then follows the pointer, and is nothing to snap to.
static bool HoldsSelected(const CZR_VyrnObject& container) {
  return std::ranges::any_of(container.GetChildren(),
                             [](const ObjectPtr& child) { return child->IsSelected() || HoldsSelected(*child); });
}

void CZR_VyrnSnapGuides::AddObjectEdges(const CZR_VyrnObject& object, bool skipSelected) {
  if (skipSelected && object.IsSelected()) return;
  const bool showsMembers = ZR_SnapSettings().insideGroups && !ZR_IsClipping(object);
  // Members take the place of their container if the settings ask for it and it does not clip, or
  // if something in it is being dragged. In that case the members that stay put still give edges.
  if (object.IsContainer() && (showsMembers || (skipSelected && HoldsSelected(object)))) {
    for (const ObjectPtr& child : object.GetChildren()) AddObjectEdges(*child, skipSelected);
    return;
  }
  const CZR_DoubleRect& box = object.GetBounds();
  // A position that is not a number has no place in an order and would break both the sorting and
  // the search.
  if (!ZR_IsFinite(box)) return;
  const auto [left, top, right, bottom] = box;
  m_vertical.push_back({left, top, bottom, &object});
  m_vertical.push_back({right, top, bottom, &object});
  m_horizontal.push_back({top, left, right, &object});
  m_horizontal.push_back({bottom, left, right, &object});
  if (!ZR_SnapSettings().centers) return;
  const auto [x, y] = box.Center();
  // A centre is a single point, so its edge starts and ends at the same place.
  m_vertical.push_back({x, y, y, &object});
  m_horizontal.push_back({y, x, x, &object});
}

const CZR_VyrnSnapGuides::Edge* CZR_VyrnSnapGuides::FindNearestEdge(const Edges& edges, double position,
                                                                    double tolerance) {
  // Only the first edge at or after the position and the one before it can be nearest. With edges
  // at 10 and 20, position 14 gives 10, as 4 is less than 6, but null if the tolerance is 3. At 15
  // the later edge wins the tie.
  const auto after = std::ranges::lower_bound(edges, position, {}, &Edge::position);
  const Edge* nearest = after == edges.end() ? nullptr : &*after;
  if (after != edges.begin()) {
    const Edge& before = *std::prev(after);
    if (!nearest || position - before.position < nearest->position - position) nearest = &before;
  }
  return nearest && std::abs(nearest->position - position) <= tolerance ? nearest : nullptr;
}
