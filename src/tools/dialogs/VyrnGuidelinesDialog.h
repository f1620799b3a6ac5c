// The guide lines of a page. Each change is made at once, and stays however the dialog is closed.
#pragma once

#include "document/picking/VyrnSnapGuides.h"
#include "ui/FieldsDialog.h"
#include "ui/controls/ControlButton.h"
#include "ui/controls/ControlListView.h"

class CZR_VyrnWorkspaceUI;

class CZR_VyrnGuidelinesDialog : public FieldsDialog {
 public:
  explicit CZR_VyrnGuidelinesDialog(CZR_VyrnWorkspaceUI& workspace);  // for the current page
  bool OnCommand(Code command) override;

 private:
  void InitControls() override;
  void UpdateControlsFromData() override;
  void Choose(CZR_VyrnGuideline::Direction direction);  // shows the line that is selected in that direction's list
  CZR_ControlListView& GetList(CZR_VyrnGuideline::Direction direction) {
    return direction == CZR_VyrnGuideline::Horizontal ? m_horizontal : m_vertical;
  }
  bool EditGuides(Code command);
  void Modify();

  CZR_VyrnWorkspaceUI& m_workspace;
  CZR_VyrnSnapGuides& m_guides;
  CZR_VyrnGuideline m_shown{};  // the line that the controls show
  CZR_VyrnGuideline* m_selected = nullptr;
  CZR_ControlListView m_horizontal, m_vertical;
  CZR_ControlButton m_remove, m_modify;
};
