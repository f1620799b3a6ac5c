#include "ui/color/ColorPickerSwatchPane.h"

#include <algorithm>

#include "core/files/VyrnAppFolders.h"
#include "ui/Theme.h"
#include "ui/color/ColorPickerDialog.h"

namespace {
constexpr long kCell = 24;
constexpr int kGridView = 1;
}  // namespace

void CZR_ControlColorPickerPaletteColors::SetPalette(const CZR_ColorPalette* palette) {
  m_palette = palette;
  m_selected = nullptr;
  ShowAsGrid(m_isGrid);
}

void CZR_ControlColorPickerPaletteColors::ShowAsGrid(bool asGrid) {
  m_isGrid = asGrid;
  OnSize(0, 0);
  ScrollTo(0, 0);
  Redraw();
}

long CZR_ControlColorPickerPaletteColors::GetColumns() const {
  return m_isGrid ? std::max(GetClientRect().Width() / kCell, 1L) : 1;
}

double CZR_ControlColorPickerPaletteColors::GetCellWidth() const {
  return double(m_isGrid ? kCell : GetClientRect().Width());
}

void CZR_ControlColorPickerPaletteColors::OnSize(long, long) {
  SetContentSize(0, (CountCells() + GetColumns() - 1) / GetColumns() * kCell);
}

auto CZR_ControlColorPickerPaletteColors::FindColor(Point at) const -> Color {
  if (at.x < 0 || at.y < 0 || at.x >= GetCellWidth() * double(GetColumns())) return nullptr;
  const long index = long(at.y) / kCell * GetColumns() + long(at.x / GetCellWidth());
  return index < CountCells() ? &m_palette->colors[std::size_t(index)] : nullptr;
}

void CZR_ControlColorPickerPaletteColors::OnMouseDown(const MouseEvent& event) {
  const Color color = FindColor(event.at);
  if (!color) return;
  m_selected = color;
  Redraw();
  m_OnChosen.Fire(color);
}

CZR_Rect CZR_ControlColorPickerPaletteColors::GetCell(long index) const {
  const long left = index % GetColumns() * kCell, top = index / GetColumns() * kCell;
  return {left, top, left + long(GetCellWidth()), top + kCell};
}

void CZR_ControlColorPickerPaletteColors::PaintCells(CZR_DrawContext& context, const CZR_Rect& dirty) {
  const Theme theme = ZR_GetTheme();
  context.FillRect(dirty, theme.base);
  const long columns = GetColumns(), end = std::min(CountCells(), (dirty.bottom / kCell + 1) * columns);
  for (long index = dirty.top / kCell * columns; index < end; ++index) {
    const CZR_ColorPaletteColor& entry = m_palette->colors[std::size_t(index)];
    const CZR_DoubleRect cell = GetCell(index);
    if (m_isGrid) {
      ZR_DrawColorPatch(context, ZR_Inset(cell, 1), entry.color);
      continue;
    }
    if (&entry == m_selected) context.FillRect(cell, theme.selection);
    ZR_DrawColorPatch(context, ZR_Inset({0, cell.top, kCell, cell.bottom}, 4), entry.color);
    ZR_DrawLabel(context, entry.name, {32, cell.top, cell.right - 4, cell.bottom}, theme.text);
  }
}

void CZR_ColorPickerSwatchPane::InitControls() {
  AttachControls(
      {{"mPal"_code, &m_palettes}, {"svPl"_code, &m_views}, {"sCol"_code, &m_name}, {"uCpl"_code, &m_colors}});
}

void CZR_ColorPickerSwatchPane::SetupControls() {
  if (CZR_Path builtIn; builtIn.SetToResource("Palettes")) m_list.LoadFolder(builtIn);
  m_list.LoadFolder(GetAppFolders()[AppFolder::Palettes]);
  std::vector<CZR_String> names;
  for (const CZR_ColorPalette& palette : m_list.GetPalettes())
    names.push_back(palette.name.empty() ? CZR_String(" ") : palette.name);  // an empty item would be a line
  m_palettes.SetItems(names);
  m_views.SelectSegment(kGridView);
  m_colors.m_OnChosen.Add([this](const CZR_ColorPaletteColor* entry) {
    m_name.SetText(entry->name);  // chosen by a key, no swatch is hovered, which would show the name
    m_picker.SetCurrentColor(entry->color);
  });
  m_colors.m_OnHovered.Add([this](const CZR_ColorPaletteColor* entry) { m_name.SetText(entry ? entry->name : ""); });
  OnCommand(m_palettes.GetCode());
}

bool CZR_ColorPickerSwatchPane::OnCommand(Code command) {
  if (command == m_palettes.GetCode()) {
    const int chosen = m_palettes.GetCurSel();
    m_colors.SetPalette(chosen < 0 ? nullptr : &m_list.GetPalettes()[std::size_t(chosen)]);
  } else if (command == m_views.GetCode()) {
    m_colors.ShowAsGrid(m_views.GetSelectedSegment() == kGridView);
    m_name.Show(m_views.GetSelectedSegment() == kGridView);
  } else {
    return false;
  }
  m_name.SetText({});
  return true;
}
