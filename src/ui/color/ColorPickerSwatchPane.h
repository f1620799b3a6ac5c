// The colour picker's second page: the colours of a palette, as a grid or as a list with their names.
#pragma once

#include "core/color/ColorPalette.h"
#include "ui/Dialog.h"
#include "ui/controls/CellGrid.h"
#include "ui/controls/ControlDropList.h"
#include "ui/controls/ControlStaticText.h"
#include "ui/controls/ControlTab.h"

class CZR_ColorPickerDialog;

class CZR_ControlColorPickerPaletteColors : public CellGrid {
 public:
  using Color = const CZR_ColorPaletteColor*;

  void SetPalette(const CZR_ColorPalette* palette);  // not owned; null: none
  void ShowAsGrid(bool asGrid);
  TZR_Event<Color> m_OnChosen, m_OnHovered;  // m_OnHovered: null when the pointer is beside the colours

  void OnSize(long width, long height) override;
  void OnMouseDown(const MouseEvent& event) override;
  void OnMouseMove(const MouseEvent& event) override { m_OnHovered.Fire(FindColor(event.at)); }

 private:
  long CountCells() const override { return m_palette ? long(m_palette->colors.size()) : 0; }
  CZR_Rect GetCell(long index) const override;
  void PaintCells(CZR_DrawContext& context, const CZR_Rect& dirty) override;
  long GetColumns() const;
  double GetCellWidth() const;
  Color FindColor(Point at) const;

  const CZR_ColorPalette* m_palette = nullptr;
  Color m_selected = nullptr;
  bool m_isGrid = true;
};

class CZR_ColorPickerSwatchPane : public CZR_Dialog {
 public:
  explicit CZR_ColorPickerSwatchPane(CZR_ColorPickerDialog& picker) : m_picker(picker) {}
  bool OnCommand(Code command) override;

 private:
  void InitControls() override;
  void SetupControls() override;

  CZR_ColorPickerDialog& m_picker;
  CZR_ColorPaletteList m_list;
  CZR_ControlDropList m_palettes;
  CZR_ControlSegmentedView m_views;
  CZR_ControlStaticText m_name;
  CZR_ControlColorPickerPaletteColors m_colors;
};
