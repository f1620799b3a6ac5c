/*
 * Lets the user edit the eight lengths of a stroke pattern with a live preview, and hands the
 * result to the stroke manager. Lengths are held in units and scaled only on their way to and from
 * the boxes. The button that closes the dialog decides in Run whether the pattern replaces the old
 * one or is added.
 */
#include "panels/dialogs/VyrnEditLineStyleDialog.h"

#include "core/MessageBox.h"
#include "ui/Theme.h"

namespace Text {
constexpr TextId kLineStylesNotSaved{14004};
}

static constexpr Code kReplace = "bRep"_code, kAdd = "bAdd"_code;
static constexpr double kLongest = 9999;  // units

void CZR_VyrnControlLineStylePreview::SetPattern(const CZR_VyrnStrokePattern& pattern) {
  m_pattern = pattern;
  Redraw();
}

void CZR_VyrnControlLineStylePreview::Paint(CZR_DrawContext& context, const CZR_Rect&) {
  const Theme theme = ZR_GetTheme();
  context.FillRect(GetClientRect(), theme.line);
  context.FillRect(ZR_Inset(GetClientRect(), 1), theme.base);
  context.SetColor(theme.text);
  ZR_DrawStrokePattern(context, m_pattern, ZR_Inset(GetClientRect(), 4));
}

DashPtr CZR_VyrnEditLineStyleDialog::Run(const CZR_VyrnStrokePattern& start, Unit unit) {
  CZR_VyrnEditLineStyleDialog dialog(start, unit);
  const Code answer = dialog.DoModal("CZRNS_VyrnEditLineStyleWindowController");
  if (answer == Answer::kCancel) return nullptr;
  CZR_VyrnStrokeManager& manager = ZR_GetStrokeManager();
  const CZR_VyrnStrokePattern pattern(dialog.m_lengths, true);
  const DashPtr made = answer == kReplace ? manager.Replace(start, pattern) : manager.Share(pattern);
  const WriteResult result = manager.SaveCustom();
  // A failed save is only reported; the caller still gets the pattern.
  if (!result) ZR_MessageBoxById(Text::kLineStylesNotSaved, ZR_SayWhyNot(result));
  return made;
}

void CZR_VyrnEditLineStyleDialog::InitControls() {
  AttachControls({{"uPrv"_code, &m_preview}, {kReplace, &m_replace}});
  for (Code i = 0; i < m_boxes.size(); ++i) {
    // Even boxes count up from the first code, odd ones from the second: box 4 gets "eDs1" plus 2,
    // box 5 "eGp1" plus 2.
    AttachControls({{(i % 2 == 0 ? "eDs1"_code : "eGp1"_code) + i / 2, &m_boxes[i]}});
    m_boxes[i].SetUnit(m_unit);
  }
}

void CZR_VyrnEditLineStyleDialog::UpdateControlsFromData() {
  for (std::size_t i = 0; i < m_boxes.size(); ++i)
    m_boxes[i].SetDouble(m_lengths[i] * GetScale(), m_unit == Unit::Millimetre ? 2 : 3);
  m_replace.Enable(m_start.IsCustom());
  m_preview.SetPattern(m_start);
}

void CZR_VyrnEditLineStyleDialog::OnEditEnd(CZR_Control& control) {
  // The sender must be one of the boxes, as the search result is used unchecked.
  const auto box = std::ranges::find(m_boxes, control.GetCode(), &CZR_Control::GetCode);
  // No readable number counts as 0. With a scale of 0.5, a typed 6 is stored as 12 units.
  m_lengths[std::size_t(box - m_boxes.begin())] = std::clamp(box->GetDouble().value_or(0) / GetScale(), 0., kLongest);
  m_preview.SetPattern(CZR_VyrnStrokePattern(m_lengths));
}

bool CZR_VyrnEditLineStyleDialog::OnCommand(Code command) {
  // Of the other commands only Cancel reaches the base class.
  if (command != kReplace && command != kAdd) return command == Answer::kCancel && CZR_Dialog::OnCommand(command);
  EndDialog(command);
  return true;
}
