// Has the selected objects pierced in equal steps along their outlines.
#pragma once

#include "effects/dialogs/VyrnFxDialog.h"

class CZR_VyrnPierceDialog : public CZR_VyrnFxDialog {
 public:
  static constexpr const char* kLayout = "CZRNS_VyrnPierceWindowController";
  explicit CZR_VyrnPierceDialog(CZR_VyrnWorkspaceUI& workspace);

 private:
  void InitControls() override;
  void UpdatePreview() override { PreviewByApplying(); }
  bool Apply() override;

  double m_spacing;  // inches
};
