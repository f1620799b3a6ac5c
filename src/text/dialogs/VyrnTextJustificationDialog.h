// How the lines of the selected texts are stretched when they are fully justified, with a preview on the mat.
#pragma once

#include "document/undo/EditScope.h"
#include "text/VyrnTextStyle.h"
#include "ui/FieldsDialog.h"

class CZR_VyrnWorkspaceUI;

class CZR_VyrnTextJustificationDialog : public FieldsDialog {
 public:
  static void Run(CZR_VyrnWorkspaceUI& workspace);  // a page must be open
  bool OnCommand(Code command) override;

 private:
  explicit CZR_VyrnTextJustificationDialog(CZR_VyrnWorkspaceUI& workspace);
  void InitControls() override;
  void OnValueChanged(Code) override;
  void Apply();

  CZR_VyrnWorkspaceUI& m_workspace;
  CZR_VyrnTextJustifySettings m_settings;
  bool m_previews = false;
  std::optional<EditScope> m_edit;  // the last preview
};
