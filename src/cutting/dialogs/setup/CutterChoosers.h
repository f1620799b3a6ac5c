// Small windows in which a cutter is chosen.
#pragma once

#include "ui/Dialog.h"
#include "ui/controls/ControlDropList.h"

class CZR_VyrnCutter;
class CZR_VyrnWorkspaceUI;

// Among the user's own.
class CZR_VyrnChooseCutterDialog : public CZR_Dialog {
 public:
  explicit CZR_VyrnChooseCutterDialog(CZR_VyrnWorkspaceUI& workspace) : m_workspace(workspace) {}
  Code Run() { return DoModal("CZRNS_VyrnChooseCutterWindowController"); }
  bool OnCommand(Code command) override;

 private:
  void InitControls() override { AttachControls({{"mMac"_code, &m_cutters}}); }
  void UpdateControlsFromData() override;
  bool UpdateDataFromControls() override;

  CZR_VyrnWorkspaceUI& m_workspace;
  CZR_ControlDropList m_cutters;
};

// Among all that there are: it becomes one of the user's, and the current one.
class CZR_VyrnCutterChooseDialog : public CZR_Dialog {
 public:
  virtual Code Run() { return DoModal("CZRNS_VyrnCutterChooseWindowController"); }
  bool OnCommand(Code command) override;

 protected:
  void InitControls() override;
  bool UpdateDataFromControls() override;
  virtual void OnCompanyChanged();
  CZR_VyrnCutter* GetOfferedCutter() const;
  CZR_VyrnCutter* AddOfferedCutter();  // null: no company is chosen

 private:
  CZR_ControlDropList m_companies, m_models;
};

CZR_String ZR_GetListedName(const CZR_VyrnCutter& cutter);  // its company, told from another brand of that one
