/*
 * Breaks the outlines of objects into moves, lines and curves, writes each as a row of text and
 * highlights the chosen one in the preview. MakeRows fills m_items and m_rows side by side, so a
 * row number in the list is also an index into m_items. The items point at nodes of the outlines,
 * which the dialog does not own and which must outlive it.
 */
#include "tools/dialogs/VyrnPathDetailDialog.h"

#include "core/threads/Parallel.h"
#include "document/objects/VyrnObject.h"
#include "draw/DrawContext.h"
#include "draw/DrawPath.h"
#include "geometry/PageUnits.h"

namespace {

std::string PlaceOf(const CZR_VyrnPathPoint* node) {
  return ZR_FormatText("(%.04f, %.04f)", node->position.x / kUnitsPerInch, node->position.y / kUnitsPerInch);
}

std::string Describe(const PathSegment& item) {
  if (item.IsCurve()) return "C " + PlaceOf(item.control1) + ", " + PlaceOf(item.control2) + ", " + PlaceOf(item.end);
  // A segment whose start is its end marks a move, as AddItems builds it.
  return (item.start == item.end ? "M " : "L ") + PlaceOf(item.end);
}

}  // namespace

void CZR_VyrnControlObjectPathPreview::HighlightItem(const PathSegment& item) {
  m_item = item;
  Redraw();
}

void CZR_VyrnControlObjectPathPreview::DrawOver(CZR_DrawContext& context) const {
  constexpr unsigned kRed = 0x0000FF;  // 0x00BBGGRR
  if (!m_item) return;
  GetFit().Draw(context, [&] {
    context.SetColor(kRed);
    ZR_DrawSegmentWithNodes(context, *m_item);
  });
}

void CZR_VyrnPathDetailDialog::AddItems(const CZR_VyrnPath& path, std::vector<std::size_t>& closing) {
  CZR_VyrnPathPoint* const first = path.GetAnchor(0);
  // A path without nodes adds no row, so the index of the closing row below always has an item
  // behind it.
  if (!first) return;
  m_items.push_back({first, nullptr, nullptr, first});
  for (const PathSegment& segment : path.GetSegments()) {
    // The straight segment that merely closes a path gets no row; the row before it is marked
    // instead. Three straight segments, the third only closing, give M, L and "L ... close".
    const bool onlyCloses = path.IsClosed() && segment.end->IsLast() && !segment.IsCurve();
    if (!onlyCloses) m_items.push_back(segment);
  }
  if (path.IsClosed()) closing.push_back(m_items.size() - 1);
}

void CZR_VyrnPathDetailDialog::MakeRows() {
  std::vector<std::size_t> closing;
  for (const CZR_VyrnObject* object : m_objects) {
    object->Walk([&](const CZR_VyrnObject& member) {
      // Objects with children are passed over, leaving the outlines to the members without any.
      if (!member.GetChildren().empty()) return;
      for (const auto& path : member.GetRenderPathList(RenderFlags::All).GetPaths()) AddItems(*path, closing);
    });
  }
  constexpr std::size_t kPart = 10'000;  // an outline may have a million
  m_rows.resize(m_items.size());
  // Each part writes only its own rows of a vector already at full size, so no lock is needed.
  // With 25,000 rows there are 3 parts, the last with 5,000.
  ZR_RunInParallel(m_rows.size() / kPart + 1, [&](std::size_t part) {
    for (std::size_t i = part * kPart; i < std::min(m_rows.size(), (part + 1) * kPart); ++i)
      m_rows[i] = {{{Describe(m_items[i])}}};
  });
  // This has to follow the parallel pass, which assigns whole rows and would overwrite the added
  // word.
  for (const std::size_t row : closing) m_rows[row].cells.front().text += " close";
}

void CZR_VyrnPathDetailDialog::UpdateControlsFromData() {
  m_preview.SetObjects(m_objects, PreviewLook::kOutlines | PreviewLook::kNodes);
  m_list.SetRows(std::move(m_rows));
}

bool CZR_VyrnPathDetailDialog::OnCommand(Code command) {
  if (command != m_list.GetCode()) return CZR_Dialog::OnCommand(command);
  if (const int row = m_list.GetSelectedItem(); row >= 0) m_preview.HighlightItem(m_items[std::size_t(row)]);
  return true;
}
