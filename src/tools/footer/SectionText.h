// Options of the tools for curved texts: the arch of the selected texts, and where on its path a text begins.
#pragma once

#include "tools/footer/VyrnFooterSectionUI.h"
#include "ui/controls/ControlDropList.h"
#include "ui/controls/ControlEditBoxMeasure.h"
#include "ui/controls/ControlStaticText.h"

class CZR_VyrnFooterSectionUI_ToolTextArch : public CZR_VyrnFooterSectionUI {
 public:
  using CZR_VyrnFooterSectionUI::CZR_VyrnFooterSectionUI;
  bool OnCommand(Code command) override;

 private:
  void InitControls() override;
  void SetupControls() override;
  void UpdateControlsFromData() override;
  void OnEditEnd(CZR_Control& control) override;

  CZR_ControlEditBoxMeasure m_radius;
  CZR_ControlEditBoxMeasure m_angle;
  CZR_ControlDropList m_position;
};

class CZR_VyrnFooterSectionUI_ToolTextPath : public CZR_VyrnFooterSectionUI {
 public:
  using CZR_VyrnFooterSectionUI::CZR_VyrnFooterSectionUI;

 private:
  void InitControls() override { AttachControls({{"eOff"_code, &m_offset}, {"sBey"_code, &m_beyond}}); }
  void SetupControls() override;
  void UpdateControlsFromData() override;
  void OnEditEnd(CZR_Control& control) override;

  CZR_ControlEditBoxMeasure m_offset;
  CZR_ControlStaticText m_beyond;  // says how many letters have no room on the path
};
