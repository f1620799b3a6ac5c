#include "tools/dialogs/TransformDialog.h"

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "workspace/DisplayUnit.h"

TransformDialog::TransformDialog(CZR_VyrnWorkspaceUI& workspace, TextId name, Code apply)
    : FieldsDialog(ZR_GetDisplayUnit(workspace)),
      m_page(*workspace.GetCurrentPage()),
      m_selection(m_page.GetSelection()),
      m_name(name),
      m_apply(apply) {}

bool TransformDialog::Apply(bool isFinal) {
  if (!FieldsDialog::UpdateDataFromControls() || !AreValuesUsable()) return false;
  m_edit.reset();
  m_edit.emplace(m_page.GetDocument(), CZR_String(m_name));
  Transform(m_edit->GetAction(), isFinal);
  UpdateControlsFromData();
  m_page.GetDocument().Changed(Change::Objects | Change::Selection);
  return true;
}

bool TransformDialog::UpdateDataFromControls() {
  if (!Apply(true)) return false;
  m_edit->Commit();
  return true;
}

bool TransformDialog::OnCommand(Code command) {
  if (command == "not!"_code) m_edit.reset();
  if (command != m_apply) return FieldsDialog::OnCommand(command);
  Apply(false);
  return true;
}

double TransformDialog::GetLengthStep() const {
  return GetUnit() == Unit::Inch ? 0.25 : GetUnit() == Unit::Centimetre ? 0.5 : 1;
}
