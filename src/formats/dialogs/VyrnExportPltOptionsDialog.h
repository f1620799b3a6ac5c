// What a plot file is to say of its pen, and how it counts. Of the last answers, only the corner is kept.
#pragma once

#include "formats/craft/PlotWriters.h"
#include "ui/FieldsDialog.h"

class CZR_VyrnExportPltOptionsDialog : public FieldsDialog {
 public:
  bool Ask();  // true: the next export takes the answers

 protected:
  void InitControls() override;

 private:
  PlotOptions m_options;
};
