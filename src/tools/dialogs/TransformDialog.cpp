/*
 * Runs the cycle of values, preview and final edit that the transforming dialogs share, while a
 * derived class supplies Transform. Apply keeps its edit open in m_edit, and the next Apply, OK or
 * Cancel resets that before going on, so transforms do not pile up.
 */
#include "tools/dialogs/TransformDialog.h"

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "workspace/DisplayUnit.h"
#include "workspace/LargeWork.h"

TransformDialog::TransformDialog(CZR_VyrnWorkspaceUI& workspace, TextId name, Code apply)
    : FieldsDialog(ZR_GetDisplayUnit(workspace)),
      m_page(*workspace.GetCurrentPage()),
      m_selection(m_page.GetSelection()),
      m_name(name),
      m_apply(apply) {}

bool TransformDialog::ReadValues() {
  if (!FieldsDialog::UpdateDataFromControls() || !AreValuesUsable()) return false;
  // Only usable values get this far: after a wrong one, the result of the last Apply stays in
  // view.
  m_edit.reset();
  return true;
}

void TransformDialog::Apply() {
  if (!ReadValues()) return;
  const bool isDone = ZR_RunStoppable(
      [this] {
        m_edit.emplace(m_page.GetDocument(), CZR_String(m_name));
        Transform(m_edit->GetAction(), false);
      },
      CZR_String(m_name));
  // A stopped Transform may have changed some objects already, so its edit is dropped too.
  if (!isDone) m_edit.reset();
  UpdateControlsFromData();
  m_page.GetDocument().Changed(Change::Objects | Change::Selection);
}

bool TransformDialog::UpdateDataFromControls() {
  if (!ReadValues()) return false;
  CZR_VyrnDocument& document = m_page.GetDocument();
  // ReadValues has just taken the preview back, so the final Transform starts from the untouched
  // objects and runs as an edit of its own.
  const JobEnd end = ZR_RunEdit(document, CZR_String(m_name), [&] {
    Transform(*document.GetOpenAction(), true);
    return true;
  });
  return end == JobEnd::Done;
}

bool TransformDialog::OnCommand(Code command) {
  if (command == Answer::kCancel) m_edit.reset();
  if (command != m_apply) return FieldsDialog::OnCommand(command);
  Apply();
  return true;
}

double TransformDialog::GetLengthStep() const {
  return GetUnit() == Unit::Inch ? 0.25 : GetUnit() == Unit::Centimetre ? 0.5 : 1;
}
