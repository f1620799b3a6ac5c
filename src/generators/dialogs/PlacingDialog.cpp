/*
 * Makes a new object from the dialog's values, shows it and hands it to the page. Update and OK
 * both read the controls first and then go through UpdatePreview, which calls the derived class's
 * Build and keeps the result in m_object. OK therefore adds an object built from the values as
 * they stand at that moment.
 */
#include "generators/dialogs/PlacingDialog.h"

#include "core/MessageBox.h"
#include "document/VyrnDocument.h"
#include "workspace/DisplayUnit.h"
#include "workspace/VyrnWorkspaceUI.h"

PlacingDialog::PlacingDialog(CZR_VyrnWorkspaceUI& workspace)
    : FieldsDialog(ZR_GetDisplayUnit(workspace)), m_workspace(workspace) {}

TextId PlacingDialog::GetErrorTitle() const { return Text::kProduct; }

bool PlacingDialog::UpdatePreview() {
  Generated made = Build();
  // The preview gets a bare pointer, so it is turned to the new object before the move below lets
  // go of the old one.
  m_preview.SetObjects(made.object ? std::vector<const CZR_VyrnObject*>{made.object.get()}
                                   : std::vector<const CZR_VyrnObject*>{});
  m_object = std::move(made.object);
  if (!m_object)
    CZR_MessageBox{ZR_MB_OK | ZR_MB_ICONERROR, CZR_String(GetErrorTitle()), CZR_String(made.problem)}.Show();
  return m_object != nullptr;
}

bool PlacingDialog::OnCommand(Code command) {
  if (command != kUpdate) return FieldsDialog::OnCommand(command);
  if (FieldsDialog::UpdateDataFromControls()) UpdatePreview();
  return true;
}

bool PlacingDialog::UpdateDataFromControls() {
  if (!FieldsDialog::UpdateDataFromControls() || !UpdatePreview()) return false;
  // Emptied before the object is moved away, since the preview does not own what it shows.
  m_preview.SetObjects({});
  return m_workspace.AddObjectToPage(std::move(m_object), {.where = Placing::AsItIs});
}
