// Asks what is written of a page for a cutter, and for a plot file also for pen and coordinates. Of these, only
// the corner is remembered.
#pragma once

#include "formats/base/PlotOptions.h"
#include "ui/FieldsDialog.h"

// For formats that ask for nothing else.
class ExportLinesDialog : public FieldsDialog {
 public:
  explicit ExportLinesDialog(bool& asSeen) : m_asSeen(asSeen) {}  // see CutPlan::asSeen
  bool Ask() { return DoModal("CZRNS_VyrnExportLinesOptionsWindowController") == Answer::kOk; }

 protected:
  void InitControls() override { AddCheck("cSee"_code, m_asSeen); }

 private:
  bool& m_asSeen;
};

class CZR_VyrnExportPltOptionsDialog : public ExportLinesDialog {
 public:
  using ExportLinesDialog::ExportLinesDialog;
  std::optional<PlotOptions> Ask();  // none: cancelled

 protected:
  void InitControls() override;

 private:
  PlotOptions m_options;
};
