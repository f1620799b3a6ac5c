// The self-drawn controls of the gradient dialog. What the user does with them reaches the dialog as a command.
#pragma once

#include "generators/GradientPresets.h"
#include "ui/controls/CellGrid.h"

// A strip that shows a gradient.
class CZR_VyrnControlFillGradient : public CZR_Control, public ViewClient {
 public:
  CZR_VyrnControlFillGradient(const CZR_VyrnGradient& gradient, bool showsLinear)
      : m_gradient(gradient), m_bShowLinear(showsLinear) {}
  void Paint(CZR_DrawContext& context, const CZR_Rect& dirty) override;
  bool WantsFocus() const override { return false; }

 private:
  const CZR_VyrnGradient& m_gradient;
  bool m_bShowLinear;  // true: shows a linear ramp, even for a radial gradient
};

// The gradient's stops as markers. A click selects one, or adds one; a marker is dragged along, or downwards to be
// removed. By keyboard, Left and Right select, and with Shift move; Space adds one, and Delete removes it.
class CZR_VyrnControlFillGradientSlider : public CZR_Control, public ViewClient {
 public:
  explicit CZR_VyrnControlFillGradientSlider(CZR_VyrnGradient& gradient) : m_gradient(gradient) {}
  CZR_VyrnGradientStop* GetSelectedStop() const;  // null: none
  void ClearSelection() { m_selected.reset(); }
  void Reverse();  // the same stop stays selected

  void Paint(CZR_DrawContext& context, const CZR_Rect& dirty) override;
  void OnMouseDown(const MouseEvent& event) override;
  void OnMouseMove(const MouseEvent& event) override;
  void OnMouseUp(const MouseEvent& event) override;
  bool OnKeyDown(const KeyEvent& event) override;

 private:
  double GetMarkerX(const CZR_VyrnGradientStop& stop) const;
  float GetOffsetAt(double x) const;
  void SortStops();
  void Step(long way, bool movesStop);
  void AddBesideSelected();

  CZR_VyrnGradient& m_gradient;
  std::optional<std::size_t> m_selected;
  std::optional<double> m_pressedAt;  // none: no marker is held
  bool m_bDragging = false, m_bOutside = false;
};

class CZR_VyrnControlGradientPresets : public CellGrid {
 public:
  explicit CZR_VyrnControlGradientPresets(const GradientPresets& presets) : m_presets(presets) {}
  std::optional<std::size_t> GetSelection() const { return m_selected; }
  void SetSelection(std::optional<std::size_t> index);  // call it also after the list has changed

  void OnMouseDown(const MouseEvent& event) override;

 private:
  void OnInit() override { SetSelection({}); }
  long CountCells() const override { return std::ssize(m_presets.GetAll()); }
  CZR_Rect GetCell(long index) const override;
  void PaintCells(CZR_DrawContext& context, const CZR_Rect& dirty) override;

  const GradientPresets& m_presets;
  std::optional<std::size_t> m_selected;
};
