// A pane of the footer: the options of one tool.
#pragma once

#include "core/Unit.h"
#include "ui/Dialog.h"

class CZR_VyrnWorkspaceUI;

class CZR_VyrnFooterSectionUI : public CZR_Dialog {
 public:
  explicit CZR_VyrnFooterSectionUI(CZR_VyrnWorkspaceUI& workspace) : m_workspace(workspace) {}
  void ShowValues() { UpdateControlsFromData(); }

 protected:
  Unit GetUnit() const;  // of the current document

  CZR_VyrnWorkspaceUI& m_workspace;
};
