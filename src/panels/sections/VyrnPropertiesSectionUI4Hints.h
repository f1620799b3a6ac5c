// Short pages of help, from res/Hints/, that follow what the user is doing.
#pragma once

#include "panels/VyrnPropertiesSectionUI4.h"
#include "ui/controls/ControlButton.h"
#include "ui/controls/HtmlView.h"
#include "workspace/ToolIds.h"

class CZR_VyrnPropertiesSectionUI4Hints : public CZR_VyrnPropertiesSectionUI4 {
 public:
  using CZR_VyrnPropertiesSectionUI4::CZR_VyrnPropertiesSectionUI4;
  void ShowPage(int page);  // a page that does not exist changes nothing
  bool OnCommand(Code command) override;

 private:
  void InitControls() override;

  CZR_ControlButton m_back, m_forward;
  HtmlView m_view;
};
