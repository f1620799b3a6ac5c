// Options of the zoom tool: its buttons, and the zoom as a slider and a number.
#pragma once

#include "tools/footer/SettingsSectionUI.h"

class CZR_VyrnFooterSectionUI_ToolZoom : public SettingsSectionUI {
 public:
  explicit CZR_VyrnFooterSectionUI_ToolZoom(CZR_VyrnWorkspaceUI& workspace);

 private:
  void InitControls() override;
  double GetZoom() const;     // 1: as large as in reality
  bool SetZoom(double zoom);  // false: it is beyond the limits, or no document is open
};
