// What a plot file is to say of its pen, and how it counts. Of the last answers, only the corner is kept.
#pragma once

#include "formats/base/PlotOptions.h"
#include "ui/FieldsDialog.h"

class CZR_VyrnExportPltOptionsDialog : public FieldsDialog {
 public:
  std::optional<PlotOptions> Ask();  // none: cancelled

 protected:
  void InitControls() override;

 private:
  PlotOptions m_options;
};
