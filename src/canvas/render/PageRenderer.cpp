#include "canvas/render/PageRenderer.h"

#include <algorithm>
#include <cmath>
#include <span>
#include <unordered_map>
#include <utility>

#include "canvas/render/UnseenEdges.h"
#include "core/threads/Parallel.h"
#include "document/FindRising.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectEffects.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObject.h"
#include "draw/DrawContext.h"
#include "geometry/Boxes.h"
#include "pathops/ClipWindow.h"

namespace {

constexpr DrawFlags kAsItLooks = DrawFlags::Stroke | DrawFlags::Fill | DrawFlags::PreviewFill | DrawFlags::Members;
constexpr DrawFlags kOutlines = DrawFlags::Stroke | DrawFlags::OutlineAll | DrawFlags::Members;
constexpr DrawFlags kBackdrop = DrawFlags::Stroke | DrawFlags::Fill | DrawFlags::Members;

bool IsSame(const std::shared_ptr<const CZR_Matrix>& a, const std::shared_ptr<const CZR_Matrix>& b) {
  return a == b || (a && b && *a == *b);
}

// A path gets a text, or loses it, without a new change stamp: its flags tell that it looks different.
DrawFlags FlagsFor(const CZR_VyrnObject& object, DrawFlags flags) {
  if (ZR_CarriesText(object)) flags &= ~DrawFlags::Fill;
  return flags == kBackdrop ? flags : flags | ZR_FlagsToShowCutLine(object);
}

bool IsInSelection(const CZR_VyrnObject& object) {
  const CZR_VyrnObject* above = &object;
  while (above && !above->IsSelected()) above = above->GetParent();
  return above && above->GetPage();
}

}  // namespace

bool PageRenderer::Item::LooksLike(const Item& other) const {
  return object == other.object && stamp == other.stamp && box == other.box && IsSame(outer, other.outer) &&
         flags == other.flags && isPale == other.isPale;
}

bool PageRenderer::Update(const CZR_VyrnPage* page, bool outlinesOnly) {
  m_changes.clear();
  const std::int64_t number = page ? page->GetNumber() : -1;
  const std::uint64_t stamp = page ? page->GetRoot().GetChangeStamp() : 0;
  const bool isSame = number == m_page && outlinesOnly == m_outlinesOnly;
  const bool looksAgain = std::exchange(m_looksAgain, false);
  if (isSame && stamp == m_lastStamp && !looksAgain) return false;
  const Items before = std::exchange(m_items, {});
  std::ranges::copy_if(before, std::back_inserter(m_laidBefore),
                       [](const Item& item) { return item.alongEdges != nullptr; });
  m_page = number;
  m_lastStamp = stamp;
  m_outlinesOnly = outlinesOnly;
  if (page) {
    page->GetRoot().GetBounds();  // boxes are made when asked for: now, not while many threads read
    for (const ObjectPtr* backdrop : {&page->GetCanvasBackground(), &page->GetScanBackground()})
      if (*backdrop) Add(**backdrop, kBackdrop);
    const DrawFlags flags = outlinesOnly ? kOutlines : kAsItLooks;
    AddOverlays(OverlayList::Under, flags);
    Add(page->GetRoot(), flags);
    AddOverlays(OverlayList::Over, flags);
    AddOverlays(OverlayList::Top, flags);
    AddOverlays(OverlayList::Instead, flags);
  }
  m_laidBefore.clear();
  FindChanges(before);
  return true;
}

// Lists an object as it has to be drawn; of a group that does not clip, its members. Those of large groups are listed
// on all cores.
void PageRenderer::List(const CZR_VyrnObject& object, const Outer& outer, DrawFlags flags, Items& items) const {
  const bool isReplaced = object.IsSelected() && Has(OverlayList::Over);
  if (!object.IsVisible() || (isReplaced && object.GetPage())) return;
  if (!object.IsGroup() || ZR_IsClipping(object)) {
    const bool isPale = Has(OverlayList::Instead) && IsInSelection(object);
    items.push_back(
        {&object, object.GetChangeStamp(), ZR_GetPaintedBox(object), outer, FlagsFor(object, flags), isPale});
    if (object.IsGroup()) LayAlongEdges(items.back());
    return;
  }
  const CZR_Matrix& own = object.GetTransform();
  const Outer inner =
      own.IsIdentity() ? outer : std::make_shared<const CZR_Matrix>(outer ? CZR_Matrix::Multiply(own, *outer) : own);
  constexpr std::size_t kPart = 2048;  // members that one task lists
  constexpr std::size_t kAtOnce = 64;  // tasks whose results are in memory at once
  std::span<const ObjectPtr> members = object.GetChildren();
  const std::size_t count = items.size() + members.size();
  // At least twice the room: for many large groups, the list would otherwise be copied again for each.
  if (members.size() >= kPart && count > items.capacity()) items.reserve(std::max(count, 2 * items.capacity()));
  while (members.size() >= kPart) {
    std::vector<Items> parts(std::min(members.size() / kPart, kAtOnce));
    ZR_RunInParallel(parts.size(), [&](std::size_t i) {
      parts[i].reserve(kPart);
      for (const ObjectPtr& member : members.subspan(i * kPart, kPart)) List(*member, inner, flags, parts[i]);
    });
    for (Items& part : parts) std::ranges::move(part, std::back_inserter(items));
    members = members.subspan(parts.size() * kPart);
  }
  for (const ObjectPtr& member : members) List(*member, inner, flags, items);
}

void PageRenderer::LayAlongEdges(Item& item) const {
  bool isNeeded = false;
  item.object->Walk([&isNeeded](const CZR_VyrnObject& each) {
    if (!each.IsGroup() && ZR_GoesAlongEdge(each)) isNeeded = true;
    return !isNeeded;
  });
  if (!isNeeded) return;
  const auto same = std::ranges::find_if(m_laidBefore, [&item](const Item& old) {
    return old.object == item.object && old.stamp == item.stamp && IsSame(old.outer, item.outer);
  });
  item.alongEdges =
      same != m_laidBefore.end() ? same->alongEdges : std::make_shared<PieceList>(ZR_GetSeenAlongEdges(*item.object));
  for (const CZR_VyrnObject* const piece : *item.alongEdges) item.box.Include(ZR_GetPaintedBox(*piece));
}

void PageRenderer::AddOverlays(OverlayList list, DrawFlags flags) {
  const std::size_t first = m_items.size();
  for (const ObjectPtr& object : m_overlays[std::size_t(list)]) {
    object->GetBounds();
    Add(*object, flags);
  }
  // All overlays of a new turn count as changed.
  for (Item& item : std::span(m_items).subspan(first)) item.stamp = ~m_overlayTurn;
}

bool PageRenderer::SetLook(double opacity, bool closedOnly, std::uint32_t matColor) {
  const DrawColors old =
      std::exchange(m_colors, {.previewFill = opacity, .openPathsApart = closedOnly, .isOnMat = true});
  const std::uint32_t oldMat = std::exchange(m_matColor, matColor);
  return old.previewFill != opacity || old.openPathsApart != closedOnly || oldMat != matColor;
}

void PageRenderer::AddOverlay(ObjectPtr object, OverlayList list) {
  m_overlays[std::size_t(list)].push_back(std::move(object));
  LookAgain();
}

void PageRenderer::ClearOverlays() {
  m_overlays = {};
  ++m_overlayTurn;
  LookAgain();
}

// Gives the old place of each item; -1: it is new, or looks different.
std::vector<std::ptrdiff_t> PageRenderer::FindOldPlaces(std::span<const Item> gone, std::span<const Item> come) {
  std::unordered_map<const CZR_VyrnObject*, std::ptrdiff_t> places;
  for (std::size_t i = 0; i < gone.size(); ++i) places.emplace(gone[i].object, i);
  std::vector<std::ptrdiff_t> cameFrom;
  cameFrom.reserve(come.size());
  for (const Item& item : come) {
    const auto found = places.find(item.object);
    const bool stayed = found != places.end() && gone[static_cast<std::size_t>(found->second)].LooksLike(item);
    cameFrom.push_back(stayed ? found->second : -1);
  }
  return cameFrom;
}

// Finds the boxes in which the page looks different: objects were added, removed, changed or moved in the stacking
// order.
void PageRenderer::FindChanges(const Items& before) {
  // What is equal at the start and at the end of both lists is left out.
  const auto looksAlike = [](const Item& a, const Item& b) { return a.LooksLike(b); };
  const auto [oldFirst, newFirst] = std::ranges::mismatch(before, m_items, looksAlike);
  std::span<const Item> gone(oldFirst, before.end()),
      come(std::span<const Item>(m_items).subspan(static_cast<std::size_t>(newFirst - m_items.begin())));
  while (!gone.empty() && !come.empty() && gone.back().LooksLike(come.back())) {
    gone = gone.first(gone.size() - 1);
    come = come.first(come.size() - 1);
  }

  const std::vector<std::ptrdiff_t> cameFrom = FindOldPlaces(gone, come);
  const std::vector<bool> inOrder = ZR_FindRising(cameFrom);  // true: it also lies among the others as before
  constexpr std::size_t kMost = 4096;  // if more objects have changed, neighbours in the order share a box
  const std::size_t apart = 1 + (gone.size() + come.size()) / kMost;
  std::size_t count = 0;
  const auto add = [&](const CZR_DoubleRect& box) {
    if (count++ % apart == 0)
      m_changes.push_back(box);
    else
      m_changes.back().Include(box);
  };
  std::vector<bool> isStill(gone.size());
  for (std::size_t i = 0; i < come.size(); ++i) {
    if (inOrder[i])
      isStill[static_cast<std::size_t>(cameFrom[i])] = true;
    else
      add(come[i].box);
  }
  for (std::size_t i = 0; i < gone.size(); ++i)
    if (!isStill[i]) add(gone[i].box);
}

void PageRenderer::DrawItem(const Item& item, CZR_DrawContext& context) const {
  static constexpr CZR_Color kPaleLine(0xC0C0C0u);
  DrawColors colors = m_colors;
  DrawFlags flags = item.flags;
  if (item.isPale) {
    colors.previewFill /= 4;
    colors.stroke = &kPaleLine;
    flags |= DrawFlags::CallerStroke;
  }
  ZR_DrawTree(*item.object, context, flags, colors, item.alongEdges ? ZR_GoesAlongEdge : nullptr);
}

void PageRenderer::Draw(CZR_DrawContext& context, const CZR_DoubleRect& area) const {
  UnseenEdges edges(CZR_Color(m_matColor), context.GetScale());
  const CZR_DoubleRect around = ZR_Inset(area, -UnseenEdges::kOverhang);
  for (const Item& item : m_items) {
    if (!item.box.Overlaps(around)) continue;
    if (item.box.Overlaps(area)) {
      DrawItem(item, context);
      const std::optional<UnseenEdge> edge = m_outlinesOnly ? std::nullopt : edges.FindFor(*item.object);
      if (edge) edge->Draw(*item.object, context);
    }
    edges.Add(*item.object);
    if (!item.alongEdges) continue;
    for (const CZR_VyrnObject* const piece : *item.alongEdges) piece->Draw(context, item.flags, m_colors);
  }
}
