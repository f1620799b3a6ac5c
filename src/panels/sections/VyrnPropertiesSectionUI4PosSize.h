// Where the selected objects are and how large, in numbers; and buttons that nudge, align, turn and flip them.
#pragma once

#include <array>

#include "panels/NumberBox.h"
#include "panels/VyrnPropertiesSectionUI4.h"
#include "ui/controls/ControlButton.h"
#include "ui/controls/ControlDropList.h"

// The nine points of the selection of which X and Y can be the place. The choice holds until the program ends.
class CZR_VyrnControlPropertiesPosition : public CZR_Control, public ViewClient {
 public:
  static Point GetShare() { return s_share; }  // the point as a share of width and height, from the top left
  void Paint(CZR_DrawContext& context, const CZR_Rect& dirty) override;
  void OnMouseDown(const MouseEvent& event) override;
  bool OnKeyDown(const KeyEvent& event) override;

 private:
  void Choose(Point share);

  static inline Point s_share{};
};

class CZR_VyrnPropertiesSectionUI4PosSize : public CZR_VyrnPropertiesSectionUI4 {
 public:
  using CZR_VyrnPropertiesSectionUI4::CZR_VyrnPropertiesSectionUI4;
  void ShowDragged(const std::optional<CZR_DoubleRect>& inches);  // the dragged selection's box; none: the drag is over
  bool OnCommand(Code command) override;

 private:
  void InitControls() override;
  void SetupControls() override;
  void UpdateControlsFromData() override;
  void OnEditEnd(CZR_Control& control) override;

  void KeepProportions(bool keeps);
  void ScaleStrokes(bool scales);
  void ShowBounds(const CZR_DoubleRect& inches);
  // Has the current tool finish what it has begun, unless it goes on after that command (0: it never does). Gives the
  // selection's bounds in inches; none: there is no selection.
  std::optional<CZR_DoubleRect> BeginEdit(Code command = 0);
  void Resize(const CZR_DoubleRect& bounds, bool isWidth, double inches);
  void Rotate(double degrees);

  NumberBox m_x, m_y, m_width, m_height;
  CZR_VyrnControlPropertiesPosition m_reference;
  CZR_ControlCheckBox m_keepProportions, m_scaleStroke;
  CZR_ControlDropList m_alignTo;
  std::array<CZR_ControlButton, 14> m_buttons;
  std::optional<CZR_DoubleRect> m_dragged;
};
