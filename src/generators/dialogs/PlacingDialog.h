// The base of dialogs that make a new object. Update shows it in the dialog, and OK adds it to the page.
#pragma once

#include "canvas/preview/VyrnControlObjectPreview.h"
#include "generators/Generated.h"
#include "ui/FieldsDialog.h"

class CZR_VyrnWorkspaceUI;

class PlacingDialog : public FieldsDialog {
 protected:
  static constexpr Code kUpdate = "bUpd"_code;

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
