/*
 * Edits the guide lines of the current page through two lists, one for each direction, and a set
 * of fields bound to m_shown. Choosing a row copies that guide into m_shown; adding and modifying
 * copy m_shown back into the page's guides. After each command that it handles itself, the dialog
 * fills both lists anew and marks the document as changed if the guides differ from before.
 */
#include "tools/dialogs/VyrnGuidelinesDialog.h"

#include "document/VyrnPage.h"
#include "document/undo/EditScope.h"
#include "workspace/DisplayUnit.h"

namespace Text {
constexpr TextId kHorizontal{1437}, kVertical{1438};
}  // namespace Text

using Guide = CZR_VyrnGuideline;

static constexpr Code kAdd = "bAdd"_code, kModify = "bMod"_code, kRemove = "bRem"_code, kClearHorizontal = "bRmh"_code,
                      kClearVertical = "bRmv"_code;

CZR_VyrnGuidelinesDialog::CZR_VyrnGuidelinesDialog(CZR_VyrnWorkspaceUI& workspace)
    : FieldsDialog(ZR_GetDisplayUnit(workspace)),
      m_workspace(workspace),
      m_guides(workspace.GetCurrentPage()->GetSnapGuides()) {}

void CZR_VyrnGuidelinesDialog::InitControls() {
  constexpr FieldRange kPlace{.min = 0, .least = -1000, .most = 1000, .reverts = true};
  AddList("mTyp"_code, m_shown.direction, {Text::kHorizontal, Text::kVertical});
  AddLength("eGlx"_code, m_shown.at.x, kPlace);
  AddLength("eGly"_code, m_shown.at.y, kPlace);
  AddColor("bCol"_code, m_shown.color);
  AddCheck("cLok"_code, m_shown.locked);
  AddCheck("cVis"_code, m_shown.visible);
  AttachControls(
      {{"lvLh"_code, &m_horizontal}, {"lvLv"_code, &m_vertical}, {kRemove, &m_remove}, {kModify, &m_modify}});
  m_horizontal.SetColumns({{CZR_String(Text::kHorizontal)}});
  m_vertical.SetColumns({{CZR_String(Text::kVertical)}});
}

void CZR_VyrnGuidelinesDialog::UpdateControlsFromData() {
  FieldsDialog::UpdateControlsFromData();
  // Rows follow the order of GetGuides, and Choose depends on that when it uses a row number as an
  // index into the same guides.
  for (const Guide::Direction direction : {Guide::Horizontal, Guide::Vertical}) {
    std::vector<CZR_ListViewRow> rows;
    int selected = -1;
    for (const auto& guide : m_guides.GetGuides(direction)) {
      // Places are kept in inches and shown in the display unit: with centimetres, a guide at (2,
      // 1) reads "5.080, 2.540".
      const auto [x, y] = guide->at * ZR_GetUnitInfo(GetUnit()).perInch;
      if (guide.get() == m_selected) selected = int(rows.size());
      rows.push_back({{{ZR_FormatText("%.3f, %.3f", x, y)}}});
    }
    GetList(direction).SetRows(std::move(rows));
    GetList(direction).SelectRow(selected);
  }
  m_remove.Enable(m_selected);
  m_modify.Enable(m_selected);
}

void CZR_VyrnGuidelinesDialog::Choose(Guide::Direction direction) {
  const int row = GetList(direction).GetSelectedItem();
  // With no row selected the pointer becomes null, which disables Remove and Modify, while m_shown
  // keeps its values for a new guide.
  m_selected = row < 0 ? nullptr : m_guides.GetGuides(direction)[std::size_t(row)].get();
  if (m_selected) m_shown = *m_selected;
}

// Needs a selected guide. Guides are listed by direction, so one that changes direction is removed
// and added again, and m_selected must then follow the new guide.
void CZR_VyrnGuidelinesDialog::Modify() {
  if (m_selected->direction == m_shown.direction) {
    *m_selected = m_shown;
    return;
  }
  m_guides.RemoveGuide(*m_selected);
  m_selected = m_guides.AddGuide(m_shown);
}

bool CZR_VyrnGuidelinesDialog::EditGuides(Code command) {
  switch (command) {
    case kAdd:
      // When no guide was added, the earlier selection stays.
      if (Guide* const added = m_guides.AddGuide(m_shown)) m_selected = added;
      return true;
    case kModify:
      if (m_selected) Modify();
      return true;
    case kRemove:
      // The pointer is cleared before the guide goes, so m_selected does not refer to a removed
      // one.
      if (m_selected) m_guides.RemoveGuide(*std::exchange(m_selected, nullptr));
      return true;
    case kClearHorizontal:
    case kClearVertical:
      // The selection is dropped whichever direction is cleared, even if the selected guide is in
      // the other list.
      m_selected = nullptr;
      m_guides.ClearGuides(command == kClearHorizontal ? Guide::Horizontal : Guide::Vertical);
      return true;
    default:
      return false;
  }
}

bool CZR_VyrnGuidelinesDialog::OnCommand(Code command) {
  const std::vector<Guide> before = m_guides.CopyGuides();
  if (command == m_horizontal.GetCode() || command == m_vertical.GetCode())
    Choose(command == m_horizontal.GetCode() ? Guide::Horizontal : Guide::Vertical);
  else if (!EditGuides(command))
    return FieldsDialog::OnCommand(command);
  UpdateControlsFromData();
  // Comparing with the copy taken at the start keeps a mere choice of a row, or a Modify with
  // equal values, from marking the document as changed.
  if (m_guides.CopyGuides() == before) return true;
  ZR_MarkChanged(*m_workspace.GetDocument());
  m_workspace.Changed(Change::Mat);
  return true;
}
