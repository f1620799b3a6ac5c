// The saved arrangements of the windows: renames and deletes them.
#pragma once

#include "ui/Dialog.h"
#include "ui/controls/ControlButton.h"
#include "ui/controls/ControlListView.h"

class CZR_VyrnManageWorkspaceDialog : public CZR_Dialog {
 public:
  void Run() { DoModal("CZRNS_VyrnManageWorkspaceWindowController"); }
  bool OnCommand(Code command) override;

 private:
  void InitControls() override;
  void SetupControls() override;
  void UpdateControlsFromData() override;
  void Select(int row);  // -1: none
  void EnableButtons();
  void Rename();
  void Delete();

  CZR_ControlListView m_list;
  CZR_ControlButton m_rename, m_delete;
};
