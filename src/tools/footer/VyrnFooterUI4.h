// The strip below the mat: a line about the current tool, and its options.
#pragma once

#include <map>
#include <memory>

#include "tools/footer/VyrnFooterSectionUI.h"
#include "ui/controls/ControlStaticText.h"

class CZR_VyrnFooterUI4 : public CZR_Dialog {
 public:
  explicit CZR_VyrnFooterUI4(CZR_VyrnWorkspaceUI& workspace) : m_workspace(workspace) {}

  bool Open(CZR_Dialog& window, Code place) { return CreateView("CZRNS_VyrnFooterViewController", window, place); }
  void SelectSection(int number);  // a number of the table of tools; a tool without options leaves the strip empty
  void Refresh();                  // shows the values as they are now; call it after any change
  void SetStatusText(std::string_view text) { m_status.SetText(text); }
  bool OnCommand(Code command) override;

 private:
  void InitControls() override { AttachControls({{"sSta"_code, &m_status}}); }

  CZR_VyrnWorkspaceUI& m_workspace;
  CZR_ControlStaticText m_status;
  std::map<int, std::unique_ptr<CZR_VyrnFooterSectionUI>> m_sections;  // the panes that were shown so far
  int m_number = 0;
};
