// The page set-up, and what is printed how often.
#pragma once

#include "app/dialogs/PageSetupDialog.h"

struct CZR_VyrnPrintDialogSettings {
  double copies = 1;
  bool outlines = false, marks = false, selection = false;
  bool leavesOutCutLines = false;  // from now on, lines to be cut are "Print and Cut: Cut", as the Style panel says it
  // False: the choice is greyed, since the cutter reads no marks, or the page has no selection or no lines to cut.
  bool hasMarks = false, hasSelection = false, hasCutLines = false;
};

class CZR_VyrnPrintDialog : public PageSetupDialog {
 public:
  CZR_VyrnPrintDialog(CZR_VyrnDocument& document, CZR_VyrnPrintDialogSettings& settings)
      : PageSetupDialog(document), m_settings(settings) {}
  bool Run() { return DoModal("CZRNS_VyrnPrintWindowController") == Answer::kOk; }

 private:
  void InitControls() override {
    PageSetupDialog::InitControls();
    AddNumber("eCop"_code, m_settings.copies, {.min = 1, .max = 999, .decimals = 0, .least = 1, .most = 999});
    AddCheck("cOut"_code, m_settings.outlines);
    AddCheck("cReg"_code, m_settings.marks);
    AddCheck("cSel"_code, m_settings.selection);
    AddCheck("cLin"_code, m_settings.leavesOutCutLines);
    EnableWhen("cLin"_code, [this] { return m_settings.hasCutLines; });
    EnableWhen("cReg"_code, [this] { return m_settings.hasMarks; });
    EnableWhen("cSel"_code, [this] { return m_settings.hasSelection; });
  }

  CZR_VyrnPrintDialogSettings& m_settings;
};
