// Chooses the printer, and the document's paper and the way that it lies.
#pragma once

#include "print/Printer.h"
#include "ui/FieldsDialog.h"
#include "ui/controls/ControlDropList.h"
#include "ui/controls/ControlStaticText.h"

class PageSetupDialog : public FieldsDialog {
 public:
  explicit PageSetupDialog(CZR_VyrnDocument& document);  // asks the system for its printers, behind a wait window
  bool HasPrinters() const { return !m_names.empty(); }
  bool Run() { return DoModal("CZRNS_PageSetupWindowController") == Answer::kOk; }

  bool OnCommand(Code command) override;

 protected:
  void InitControls() override;
  void UpdateControlsFromData() override;
  bool UpdateDataFromControls() override;

 private:
  void ChoosePrinter(const CZR_String& name, const CZR_String& paper);
  void ShowPapers();
  PageFormat GetFormat() const { return m_printer->MakeFormat(m_paper, m_landscape != 0); }
  void OnValueChanged(Code) override { ShowPapers(); }

  CZR_VyrnDocument& m_document;
  std::vector<CZR_String> m_names;
  std::optional<CZR_Printer> m_printer;
  std::size_t m_paper = 0;
  int m_landscape = 0;
  CZR_ControlDropList m_printers, m_papers;
  CZR_ControlStaticText m_printable;
};
