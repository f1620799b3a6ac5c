// What the ruler has measured: where its line begins, what it spans, its length and its angle.
#pragma once

#include "tools/footer/VyrnFooterSectionUI.h"
#include "ui/controls/ControlStaticText.h"

class CZR_VyrnFooterSectionUI_ToolRuler : public CZR_VyrnFooterSectionUI {
 public:
  using CZR_VyrnFooterSectionUI::CZR_VyrnFooterSectionUI;

 private:
  void InitControls() override;
  void UpdateControlsFromData() override;
  void ShowMeasurement(Point from, Point to);  // inches

  CZR_ControlStaticText m_position, m_size, m_distance, m_angle;
};
