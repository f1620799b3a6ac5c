// The base of the dialogs that make a new object: they show it themselves, on "bUpd", and OK adds it to the page.
#pragma once

#include "canvas/preview/VyrnControlObjectPreview.h"
#include "generators/Generated.h"
#include "ui/FieldsDialog.h"

class CZR_VyrnWorkspaceUI;

class PlacingDialog : public FieldsDialog {
 protected:
  explicit PlacingDialog(CZR_VyrnWorkspaceUI& workspace);

  virtual Generated Build() = 0;  // from what has been entered
  virtual TextId GetErrorTitle() const;
  bool UpdatePreview();  // false: the user has been told why there is nothing

  void SetupControls() override { AttachControls({{"uPrv"_code, &m_preview}}); }
  bool OnCommand(Code command) override;
  bool UpdateDataFromControls() override;

  CZR_VyrnWorkspaceUI& m_workspace;

 private:
  ObjectPtr m_object;
  CZR_VyrnControlObjectPreview m_preview;
};
