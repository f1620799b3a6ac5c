#include "panels/layers/LayerRows.h"

#include <cmath>
#include <ranges>

#include "document/Change.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"
#include "workspace/LargeWork.h"

namespace Text {
constexpr TextId kMoveLayers{4064};
}  // namespace Text

namespace {

constexpr long kMarkerLeft = 88;  // at the top level

void AddRows(const CZR_VyrnObject& parent, long depth, std::vector<LayerRow>& rows) {
  for (const ObjectPtr& child : std::views::reverse(parent.GetChildren())) {
    rows.push_back({child->GetId(), depth, child->IsContainer()});
    if (child->IsContainer() && child->GetOwn(Attributes::Expanded)) AddRows(*child, depth + 1, rows);
  }
}

struct Target {
  CZR_VyrnObject* container = nullptr;
  const CZR_VyrnObject* below = nullptr;  // the object behind the new place; null: that is at the container's back
};

// A mark at the depth of the row below it means the place in front of that row's object. A mark that is deeper than the
// row above it means the front of that row's group; any other mark, the back of a group that ends there.
Target FindTarget(CZR_VyrnPage& page, LayerRows rows, const LayerMarker& marker) {
  if (marker.boundary < rows.size() && rows[marker.boundary].depth == marker.depth) {
    const CZR_VyrnObject* const next = page.FindObjectBySerial(rows[marker.boundary].id);
    return {next ? next->GetParent() : nullptr, next};
  }
  if (marker.boundary == 0) return {};
  const LayerRow& row = rows[marker.boundary - 1];
  CZR_VyrnObject* above = page.FindObjectBySerial(row.id);
  if (above && marker.depth > row.depth) return {above, above->GetChild(above->GetChildren().size() - 1)};
  for (long depth = row.depth; above && depth >= marker.depth; --depth) above = above->GetParent();
  return {above, nullptr};
}

}  // namespace

std::vector<LayerRow> ZR_ListLayers(const CZR_VyrnPage& page) {
  std::vector<LayerRow> rows;
  AddRows(page.GetRoot(), 0, rows);
  return rows;
}

Point LayerMarker::GetPlace() const {
  return {double(kMarkerLeft + LayerRow::kIndent * depth), double(boundary * LayerRow::kHeight)};
}

LayerMarker ZR_FindLayerMarker(LayerRows rows, Point at) {
  const auto boundary = std::size_t(std::clamp(std::ceil(at.y / LayerRow::kHeight - 0.5), 0.0, double(rows.size())));
  if (boundary == 0) return {};
  const LayerRow& above = rows[boundary - 1];
  const long lowest = boundary < rows.size() ? rows[boundary].depth : 0;
  const long deepest = std::max(lowest, above.depth + above.isContainer);
  return {boundary, std::clamp((long(at.x) - kMarkerLeft) / LayerRow::kIndent, lowest, deepest)};
}

bool ZR_DropLayers(CZR_VyrnPage& page, LayerRows rows, const LayerMarker& marker) {
  const CZR_VyrnSelection& selection = page.GetSelection();
  Target target = FindTarget(page, rows, marker);
  if (!target.container || selection.IsEmpty() || selection.ContainsOrInside(*target.container)) return false;
  if (target.below) {  // it may be selected, and move away: take the next one behind it that stays
    std::size_t end = *target.container->IndexOfChild(*target.below) + 1;
    while (end > 0 && selection.Contains(*target.container->GetChild(end - 1))) --end;
    target.below = target.container->GetChild(end - 1);  // null if end is 0
  }
  const std::uint64_t before = ZR_LastChange();
  const JobEnd end = ZR_RunEdit(page.GetDocument(), CZR_String(Text::kMoveLayers), [&] {
    page.MoveSelectionInto(*target.container, target.below);
    return true;
  });
  return end == JobEnd::Done && ZR_LastChange() != before;
}
