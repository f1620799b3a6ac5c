#include "cutting/marks/MarkFrame.h"

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectCollect.h"
#include "document/objects/TreeDrawing.h"
#include "document/objects/VyrnObject.h"
#include "geometry/Boxes.h"
#include "geometry/PageUnits.h"

namespace {

using enum MarkOffsetType;
using Margins = CZR_DoubleRect;  // outward, for each side

constexpr double kMm = 1 / 25.4;

constexpr Margins All(double margin) { return {margin, margin, margin, margin}; }

CZR_DoubleRect Widen(const CZR_DoubleRect& box, const Margins& by) {
  return {box.left - by.left, box.top - by.top, box.right + by.right, box.bottom + by.bottom};
}

MarkFrame Around(const CZR_DoubleRect& area, const Margins& margins = {}) {
  const auto [left, top, right, bottom] = Widen(area, margins);
  return {area, {left, top, right, bottom}, {{{left, top}, {right, top}, {right, bottom}, {left, bottom}}}};
}

// What clips it hides the rest. None: nothing of it is seen.
std::optional<CZR_DoubleRect> FindSeenBox(const CZR_VyrnObject& object) {
  if (object.IsEmpty()) return std::nullopt;
  CZR_DoubleRect box = object.GetBounds();
  for (const CZR_VyrnObject* group = object.GetParent(); group; group = group->GetParent()) {
    if (!ZR_IsClipping(*group)) continue;
    if (!box.Overlaps(group->GetBounds())) return std::nullopt;
    box = ZR_Intersect(box, group->GetBounds());
  }
  return box;
}

std::optional<CZR_DoubleRect> ArtworkArea(CZR_VyrnPage& page, bool selectedOnly) {
  std::vector<CZR_VyrnObject*> objects;
  ZR_CollectCuttable(page.GetRoot(), objects);
  if (selectedOnly) std::erase_if(objects, [](const CZR_VyrnObject* object) { return !object->IsSelected(); });
  std::optional<CZR_DoubleRect> area;
  for (const CZR_VyrnObject* const object : objects) {
    const std::optional<CZR_DoubleRect> box = FindSeenBox(*object);
    if (box && !area) area = box;
    if (box) area->Include(*box);
  }
  return area ? std::optional(ZR_ScaledBox(*area, 1 / kUnitsPerInch)) : std::nullopt;
}

// On a horizontal mat the sheet lies turned at its bottom, as it is printed.
CZR_DoubleRect PageArea(MarkPageArea kind, const DocumentMat& mat, const MarkSetting& setting) {
  const bool isVertical = mat.GetOrientation() == DocumentMat::Vertical;
  const bool isWhole = kind == MarkPageArea::Paper || (kind == MarkPageArea::PaperWhenVertical && isVertical);
  const CZR_DoubleRect area = isWhole ? CZR_DoubleRect{0, 0, setting.paper.x, setting.paper.y} : setting.printable;
  if (isVertical) return area;
  const double height = mat.GetOrientedMatSize().y;
  return {area.top, height - area.right, area.bottom, height - area.left};
}

Margins KovMargins(Margins margins, bool arePagesOwn, MarkOffsetType type, double size, bool isVertical) {
  if (type == InsideMat) {
    const double leading = !arePagesOwn ? kKovMatOffset + size : isVertical ? margins.top : margins.left;
    return {isVertical ? -size : -leading, isVertical ? -leading : -size, -size, -size};
  }
  if (arePagesOwn) margins = {margins.left - size, margins.top - size, margins.right - size, margins.bottom - size};
  if (type == InsidePage) return ZR_ScaledBox(margins, -1);
  return {margins.left + size, margins.top + size, margins.right + size, margins.bottom + size};
}

Margins MarginsOf(const PageRegMarks& own, const MarkLayout& layout, const MarkValues& values, MarkOffsetType type,
                  bool isVertical) {
  const double size = values.size * kMm;
  const bool arePagesOwn = own.kind == PageRegMarks::Rectangle;
  const bool addsSize =
      layout.growth == MarkGrowth::Offset || (layout.growth == MarkGrowth::OffsetOfArtwork && type == AroundArtwork);
  Margins margins = arePagesOwn ? own.rectangle : All(values.offset + (addsSize ? size : 0));
  if (layout.growth == MarkGrowth::Kov) return KovMargins(margins, arePagesOwn, type, size, isVertical);
  if (layout.turnsPageMargins && !isVertical) margins = {margins.top, margins.right, margins.bottom, margins.left};
  if (type != AroundArtwork) margins = ZR_ScaledBox(margins, -1);
  if (layout.growth != MarkGrowth::Outward) return margins;
  return {margins.left + size, margins.top + size, margins.right + size, margins.bottom + size};
}

MarkFrame OnSheet(MarkGrowth kind, const CZR_DoubleRect& mat, bool isVertical) {
  constexpr double kEdge = -5 * kMm, kLeading = -70 * kMm;
  if (kind == MarkGrowth::Sheet) {
    return Around(mat, {isVertical ? kEdge : kLeading, isVertical ? kLeading : kEdge, kEdge, kEdge});
  }
  MarkFrame frame = Around(mat, All(2 * kEdge));
  frame.rectangle = Widen(mat, {kEdge, kEdge, isVertical ? kEdge : 2 * kEdge, isVertical ? 2 * kEdge : kEdge});
  return frame;
}

}  // namespace

bool ZR_HasScannedSheet(const CZR_VyrnPage& page, const MarkLayout& layout) {
  return layout.knowsScannedSheet && page.GetScanBackground();
}

std::optional<MarkFrame> ZR_FindMarkFrame(CZR_VyrnPage& page, const MarkLayout& layout, const MarkValues& values,
                                          const MarkSetting& setting) {
  const PageRegMarks& own = page.GetRegMarks();
  if (own.kind == PageRegMarks::Corners) {
    MarkFrame frame = Around({own.topLeft.x, own.topLeft.y, own.topRight.x, own.bottomLeft.y});
    if (layout.usesPagePoints) frame.corners = {own.topLeft, own.topRight, own.bottomRight, own.bottomLeft};
    return frame;
  }

  const DocumentMat& mat = page.GetDocument().GetMat();
  const bool isVertical = mat.GetOrientation() == DocumentMat::Vertical;
  std::optional area = CZR_DoubleRect{0, 0, mat.GetOrientedMatSize().x, mat.GetOrientedMatSize().y};
  if (ZR_HasScannedSheet(page, layout)) {
    constexpr double kSide = 305 * kMm;
    const double top = isVertical ? 0 : area->bottom - kSide;
    return Around({0, top, kSide, top + kSide}, All(-10 * kMm));
  }
  if (layout.growth == MarkGrowth::Sheet || layout.growth == MarkGrowth::DiscSheet) {
    return OnSheet(layout.growth, *area, isVertical);
  }
  const MarkOffsetType type = layout.mustLieOnMaterial ? AroundArtwork : values.offsetType;
  if (type == InsidePage) area = PageArea(layout.pageArea, mat, setting);
  if (type == AroundArtwork) area = setting.artwork ? setting.artwork : ArtworkArea(page, setting.selectedOnly);
  if (!area) return std::nullopt;
  return Around(*area, MarginsOf(own, layout, values, type, isVertical));
}
