// A pane of the footer: the options of one tool. When the user chooses another unit, the footer makes the pane anew.
#pragma once

#include "ui/FieldsDialog.h"
#include "workspace/DisplayUnit.h"

class CZR_VyrnFooterSectionUI : public FieldsDialog {
 public:
  explicit CZR_VyrnFooterSectionUI(CZR_VyrnWorkspaceUI& workspace)
      : FieldsDialog(ZR_GetDisplayUnit(workspace)), m_workspace(workspace) {}
  void ShowValues() { UpdateControlsFromData(); }

 protected:
  CZR_VyrnWorkspaceUI& m_workspace;
};
