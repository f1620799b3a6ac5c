#include "text/dialogs/VyrnFontPreviewDialog.h"

#include "document/VyrnPage.h"
#include "document/objects/ObjectEffects.h"
#include "document/objects/TreeDrawing.h"
#include "draw/DrawContext.h"
#include "geometry/PageUnits.h"
#include "text/SelectionText.h"
#include "text/VyrnObjectGroupText.h"
#include "ui/Theme.h"
#include "workspace/VyrnWorkspaceUI.h"

namespace {

constexpr long kMargin = 10, kColumnGap = 16, kRowGap = 30, kNarrowestColumn = 166;
constexpr Code kZoom = "slSz"_code, kSelectionOnly = "cSel"_code, kDeselect = "bDes"_code, kCells = "uStv"_code,
               kChangeFont = "bChn"_code;
// Colours are 0x00BBGGRR.
constexpr unsigned kBackground = 0xDDDDDD, kPaper = 0xFFFFFF, kSelectedFrame = 0xFF0000, kFrame = 0xBBBBBB;

}  // namespace

CZR_VyrnControlFontPreview::CZR_VyrnControlFontPreview(CZR_VyrnFontList::Fonts fonts, const CZR_VyrnObject* model)
    : m_fonts(std::move(fonts)), m_model(model) {}

void CZR_VyrnControlFontPreview::SetZoom(double zoom) {
  m_zoom = zoom;
  Layout();
}

void CZR_VyrnControlFontPreview::SetSelectionOnly(bool isOn) {
  if (std::exchange(m_selectionOnly, isOn) != isOn) ScrollTo(0, 0);
  Layout();
}

void CZR_VyrnControlFontPreview::ClearSelection() {
  m_selection.clear();
  SetSelectionOnly(false);
}

const CZR_VyrnFontRef* CZR_VyrnControlFontPreview::GetSingleSelectedFont() const {
  return m_selection.size() == 1 ? &m_fonts[*m_selection.begin()] : nullptr;
}

// A text that is wider than the view is shown smaller.
void CZR_VyrnControlFontPreview::Layout() {
  m_shown.clear();
  for (std::size_t i = 0; i < m_fonts.size(); ++i) {
    if (!m_selectionOnly || m_selection.contains(i)) m_shown.push_back(i);
  }
  const long room = GetVisibleRect().Width();
  Point size = m_model ? m_model->GetSize() * kUnitsPerInch : Point{100, 100};
  size = size * std::min(m_zoom, std::max(room - 2 * kMargin, kNarrowestColumn) / std::max(size.x, 1.0));
  // Pixels: a cell can be clicked even if the text is a thin line, and scrolled past if it is a long column.
  const auto side = [](double length) { return length > 16 ? long(std::min(length, 4000.0)) : 16; };
  m_grid.width = side(size.x);
  m_grid.height = side(size.y);
  m_grid.pitch = std::max(m_grid.width + kColumnGap, kNarrowestColumn);
  // A text that is narrower than its column has always stood at the right of it.
  m_grid.left = m_grid.pitch - m_grid.width - kColumnGap + kMargin;
  m_grid.rowPitch = m_grid.height + kRowGap;
  m_grid.columns = std::max((room - m_grid.left) / m_grid.pitch, 1L);
  const long rows = (long(m_shown.size()) + m_grid.columns - 1) / m_grid.columns;
  SetContentSize(0, rows * m_grid.rowPitch + kMargin);
  Redraw();
}

CZR_Rect CZR_VyrnControlFontPreview::GetCell(long index) const {
  const long left = m_grid.left + index % m_grid.columns * m_grid.pitch;
  const long top = kMargin + index / m_grid.columns * m_grid.rowPitch;
  return {left, top, left + m_grid.width, top + m_grid.height};
}

void CZR_VyrnControlFontPreview::PaintCells(CZR_DrawContext& context, const CZR_Rect& dirty) {
  constexpr std::size_t kMostEntries = 400;
  if (m_entries.size() > kMostEntries) m_entries.clear();
  context.FillRect(dirty, kBackground);
  const long first = std::max(dirty.top - kMargin, 0L) / m_grid.rowPitch * m_grid.columns;
  for (long i = first; i < CountCells() && GetCell(i).top <= dirty.bottom; ++i)
    PaintCell(context, m_shown[std::size_t(i)], GetCell(i));
}

void CZR_VyrnControlFontPreview::PaintCell(CZR_DrawContext& context, std::size_t font, const CZR_Rect& cell) {
  const bool isSelected = m_selection.contains(font);
  context.FillRect(cell, kPaper);
  context.SetLineWidth(isSelected ? 2 : 1);
  context.StrokeRect(ZR_Inset(cell, isSelected ? 1 : 0.5), isSelected ? kSelectedFrame : kFrame);
  if (m_model) {
    ZR_DrawFitted(GetEntry(font), context, {cell.left + 4, cell.top + 4, cell.right - 4, cell.bottom - 4},
                  DrawFlags::Stroke | DrawFlags::Fill | DrawFlags::Members, {});
  }
  for (CZR_FontInfo label{.size = 10}; label.size >= 6; --label.size) {  // a long name keeps clear of its neighbours
    context.SelectFont(label);
    if (context.MeasureText(m_fonts[font].GetName()).value_or(CZR_Point<long>()).x < m_grid.pitch - kMargin) break;
  }
  context.SetColor(0);
  context.DrawTextAligned(m_fonts[font].GetName(), CZR_Rect{cell.left, cell.bottom, cell.right, cell.bottom + 14},
                          TextAlign::Center);
}

const CZR_VyrnObject& CZR_VyrnControlFontPreview::GetEntry(std::size_t font) {
  ObjectPtr& entry = m_entries[font];
  if (entry) return *entry;
  entry = m_model->Duplicate(DuplicateFlags::Geometry, CopyFlags::None);
  CZR_VyrnObjectGroupText& text = *ZR_AsTextObject(entry.get());
  text.Restyle(text.GetAll(), [&](LetterStyle& style) { style.font = m_fonts[font]; });
  entry->SetMatrix(m_model->GetAccumulatedMatrix(), TransformFlags::Store);
  entry->SetFillColor({});
  entry->SetStrokeColor({});
  entry->SetStrokeWidth(0.25);
  return *entry;
}

// The name below a cell belongs to it, the gaps beside it do not.
void CZR_VyrnControlFontPreview::OnMouseDown(const MouseEvent& event) {
  const long x = long(event.at.x) - m_grid.left, y = long(event.at.y) - kMargin, column = x / m_grid.pitch;
  if (x < 0 || y < 0 || column >= m_grid.columns || x % m_grid.pitch > m_grid.width) return;
  const auto index = std::size_t(y / m_grid.rowPitch * m_grid.columns + column);
  if (index >= m_shown.size()) return;
  if (m_selection.erase(m_shown[index]) == 0) m_selection.insert(m_shown[index]);
  Layout();
  TellDialog();
}

void CZR_VyrnFontPreviewDialog::Run(CZR_VyrnWorkspaceUI& workspace) {
  CZR_VyrnPage* const page = workspace.GetCurrentPage();
  const CZR_VyrnObject* model = page->GetSelection().GetSingleText();
  if (model && ZR_GetTextAndPath(*model->GetParent()).text) model = model->GetParent();
  CZR_VyrnFontPreviewDialog dialog(model);
  if (dialog.DoModal("CZRNS_VyrnFontPreviewWindowController") != Answer::kOk) return;
  ZR_ApplyFont(page, *dialog.m_grid.GetSingleSelectedFont());
  workspace.Changed(Change::Selection);
}

void CZR_VyrnFontPreviewDialog::InitControls() {
  AttachControls({{kCells, &m_grid}, {kZoom, &m_zoom}, {kSelectionOnly, &m_selectionOnly}, {kChangeFont, &m_apply}});
}

void CZR_VyrnFontPreviewDialog::SetupControls() {
  m_zoom.SetRange(25, 200);
  m_zoom.SetPos(100);
}

bool CZR_VyrnFontPreviewDialog::OnCommand(Code command) {
  switch (command) {
    case kZoom:
      m_grid.SetZoom(double(m_zoom.GetPos()) / 100);
      break;
    case kSelectionOnly:
      m_grid.SetSelectionOnly(m_selectionOnly.GetCheck());
      break;
    case kDeselect:
      m_selectionOnly.SetCheck(false);
      m_grid.ClearSelection();
      break;
    case kCells:
      break;
    default:
      return CZR_Dialog::OnCommand(command == kChangeFont ? Answer::kOk : command);
  }
  UpdateControlsFromData();
  return true;
}
