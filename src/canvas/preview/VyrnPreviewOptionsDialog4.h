// The small window that floats over the mat during a preview, and says what is shown.
#pragma once

#include "ui/FieldsDialog.h"
#include "ui/controls/ControlImage.h"

class CZR_VyrnControlMatUI;

// Done ends the mat's preview, and the main window then deletes this one.
class CZR_VyrnPreviewOptionsDialog4 : public FieldsDialog {
 public:
  explicit CZR_VyrnPreviewOptionsDialog4(CZR_VyrnControlMatUI& mat);  // it opens where it was last
  ~CZR_VyrnPreviewOptionsDialog4() override;

  bool OnCommand(Code command) override;

 private:
  void InitControls() override;
  void OnValueChanged(Code) override;

  CZR_VyrnControlMatUI& m_mat;
  std::array<CZR_ControlImage, 3> m_swatches;
};
