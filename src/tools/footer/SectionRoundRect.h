// Of the rounded rectangle: the radius of its corners, also of the one that was drawn last.
#pragma once

#include "tools/footer/VyrnFooterSectionUI.h"
#include "ui/ControlEditBoxMeasure.h"

class CZR_VyrnFooterSectionUI_ToolShapeRoundRect : public CZR_VyrnFooterSectionUI {
 public:
  using CZR_VyrnFooterSectionUI::CZR_VyrnFooterSectionUI;

 private:
  void InitControls() override { AttachControls({{"eRad"_code, &m_radius}}); }
  void SetupControls() override;
  void UpdateControlsFromData() override;
  void OnEditEnd(CZR_Control& control) override;

  CZR_ControlEditBoxMeasure m_radius;
};
