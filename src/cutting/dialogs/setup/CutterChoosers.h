// Small windows in which a cutter is chosen.
#pragma once

#include "ui/FieldsDialog.h"
#include "ui/controls/ControlDropList.h"

class CZR_VyrnCutter;
class CZR_VyrnWorkspaceUI;

// The list of the user's cutters, in a window that is about one of them.
class CutterList : public CZR_ControlDropList {
 public:
  void ShowCutter(const CZR_VyrnCutter& cutter);
  Code GetOther() const;  // the main window's command for another cutter that was chosen; 0: none was

 private:
  std::size_t m_shown = 0;
};

// Makes one of the user's own cutters the current one.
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

// Offers all cutters that the program knows. The chosen one becomes one of the user's, and the current one.
class CZR_VyrnCutterChooseDialog : public FieldsDialog {
 public:
  virtual Code Run() { return DoModal("CZRNS_VyrnCutterChooseWindowController"); }

 protected:
  void InitControls() override;
  bool UpdateDataFromControls() override;
  bool HasCompany() const { return m_company > 0; }
  std::optional<std::size_t> GetOfferedModel() const;
  CZR_VyrnCutter* AddOfferedCutter();  // null: no model is chosen

 private:
  CZR_VyrnCutter* GetOfferedCutter() const;

  int m_company = 0, m_model = 0;  // items of the lists
};

CZR_String ZR_GetFullName(const CZR_VyrnCutter& cutter);  // "Graphtec CE5000-60", as the user's own are listed
