// The colour picker's first page: a map of saturation and value, a bar of hues, and the basic colours.
#pragma once

#include <array>

#include "ui/Dialog.h"
#include "ui/color/ColorBox.h"

class CZR_ColorPickerDialog;

// A view in which the mouse or the arrows choose a place: 0 to 1 from the left and from the top.
class ColorModelView : public CZR_Control, public ViewClient {
 public:
  explicit ColorModelView(CZR_ColorPickerDialog& picker) : m_picker(picker) {}
  void OnMouseDown(const MouseEvent& event) override;
  void OnMouseMove(const MouseEvent& event) override;
  void OnMouseUp(const MouseEvent&) override { m_isDragging = false; }
  bool OnKeyDown(const KeyEvent& event) override;

 protected:
  virtual void Choose(Point place) = 0;
  virtual Point GetChosen() const = 0;

  CZR_ColorPickerDialog& m_picker;

 private:
  bool m_isDragging = false;
};

class CZR_ControlColorPickerModelMap : public ColorModelView {
 public:
  using ColorModelView::ColorModelView;
  void Paint(CZR_DrawContext& context, const CZR_Rect& dirty) override;

 private:
  void Choose(Point place) override;
  Point GetChosen() const override;
};

class CZR_ControlColorPickerModelBar : public ColorModelView {
 public:
  using ColorModelView::ColorModelView;
  void Paint(CZR_DrawContext& context, const CZR_Rect& dirty) override;

 private:
  void Choose(Point place) override;
  Point GetChosen() const override;
};

class CZR_ColorPickerModelsPane : public CZR_Dialog {
 public:
  explicit CZR_ColorPickerModelsPane(CZR_ColorPickerDialog& picker) : m_picker(picker), m_map(picker), m_bar(picker) {}
  void Redraw();
  bool OnCommand(Code command) override;

 private:
  void InitControls() override;

  CZR_ColorPickerDialog& m_picker;
  CZR_ControlColorPickerModelMap m_map;
  CZR_ControlColorPickerModelBar m_bar;
  std::array<ColorBox, 26> m_basic;
};
