// Cuts the frontmost selected object out of the others.
#pragma once

#include "effects/dialogs/VyrnFxDialog.h"
#include "pathops/Inputs.h"

class CZR_VyrnKnockoutDialog : public CZR_VyrnFxDialog {
 public:
  static constexpr const char* kLayout = "CZRNS_VyrnKnockoutWindowController";
  explicit CZR_VyrnKnockoutDialog(CZR_VyrnWorkspaceUI& workspace);

 private:
  void InitControls() override;
  void UpdatePreview() override;
  bool Prepare() override;
  bool Apply() override;

  ObjectList m_objects;  // from the back
  double m_gap = 0;      // inches
  ObjectPtr m_result;
};
