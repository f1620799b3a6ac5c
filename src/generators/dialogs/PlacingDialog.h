// The base of dialogs that make a new object. The dialog itself shows it when the button "bUpd" is clicked,
// and OK adds it to the page.
#pragma once

#include "canvas/preview/VyrnControlObjectPreview.h"
#include "generators/Generated.h"
#include "ui/FieldsDialog.h"

class CZR_VyrnWorkspaceUI;

class PlacingDialog : public FieldsDialog {
 protected:
  explicit PlacingDialog(CZR_VyrnWorkspaceUI& workspace);

  virtual Generated Build() = 0;  // makes the object from the dialog's values
  virtual TextId GetErrorTitle() const;
  bool UpdatePreview();  // false: there is no object, and the user was told why

  void SetupControls() override { AttachControls({{"uPrv"_code, &m_preview}}); }
  bool OnCommand(Code command) override;
  bool UpdateDataFromControls() override;

  CZR_VyrnWorkspaceUI& m_workspace;

 private:
  ObjectPtr m_object;
  CZR_VyrnControlObjectPreview m_preview;
};
