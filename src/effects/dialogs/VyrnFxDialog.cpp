#include "effects/dialogs/VyrnFxDialog.h"

#include "canvas/VyrnControlMatUI.h"
#include "core/settings/groups/OutlineSettings.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "workspace/DisplayUnit.h"
#include "workspace/LargeWork.h"
#include "workspace/VyrnWorkspaceUI.h"

CZR_VyrnFxDialog::CZR_VyrnFxDialog(CZR_VyrnWorkspaceUI& workspace, std::string_view editName)
    : FieldsDialog(ZR_GetDisplayUnit(workspace)), m_workspace(workspace), m_editName(editName) {}

CZR_VyrnFxDialog::~CZR_VyrnFxDialog() { m_workspace.GetMatView().ClearOverlayObjects(); }

CZR_VyrnPage& CZR_VyrnFxDialog::GetPage() const { return *m_workspace.GetCurrentPage(); }

void CZR_VyrnFxDialog::AddPreviewControls(Code check, Code button) {
  AddPreviewControls(check, button, m_sharedAutomatic.emplace(ZR_Settings<OutlineSettings>().fx_auto_update));
}

void CZR_VyrnFxDialog::AddPreviewControls(Code check, Code button, bool& isAutomatic) {
  AddCheck(check, isAutomatic);
  m_previewButton = button;
  m_isAutomatic = &isAutomatic;
}

void CZR_VyrnFxDialog::ShowPreview(ObjectPtr object, OverlayList list) {
  m_workspace.GetMatView().ClearOverlayObjects();
  m_workspace.GetMatView().AddOverlayObject(std::move(object), list);
}

void CZR_VyrnFxDialog::PreviewByApplying() {
  if (!m_applied) m_applied.emplace(*m_workspace.GetDocument(), m_editName);
  if (!ZR_RunStoppable([this] { Apply(); })) m_applied.reset();
  m_workspace.Changed(Change::Objects);
}

void CZR_VyrnFxDialog::SetupControls() {
  constexpr long kFromRight = 24, kFromTop = 56;  // clear of the scroll bar and the ruler
  const CZR_VyrnControlMatUI& mat = m_workspace.GetMatView();
  const CZR_Rect all = mat.GetScreenRect(), seen = mat.GetGeometry().GetVisible(), frame = GetWindowRect();
  const long right = all.left + seen.right - kFromRight, top = all.top + seen.top + kFromTop;
  if (frame.Width() < seen.Width() / 2 && frame.Height() + kFromTop < seen.Height())
    SetWindowRect({right - frame.Width(), top, right, top + frame.Height()});
}

void CZR_VyrnFxDialog::UpdateControlsFromData() {
  FieldsDialog::UpdateControlsFromData();
  if (IsAutomatic()) UpdatePreview();
}

void CZR_VyrnFxDialog::OnValueChanged(Code code) {
  if (!IsAutomatic() || std::exchange(m_isPreviewDue, true)) return;
  // The Return or the click that has ended the typing may be for OK, which needs no preview first: Cancel would end
  // that alone.
  constexpr std::chrono::milliseconds kClick{200};
  After(IsBox(code) ? kClick : kClick.zero(), [this] {
    if (std::exchange(m_isPreviewDue, false)) UpdatePreview();
  });
}

bool CZR_VyrnFxDialog::OnCommand(Code command) {
  if (command != m_previewButton) return FieldsDialog::OnCommand(command);
  if (ConfirmValues()) UpdatePreview();
  return true;
}

bool CZR_VyrnFxDialog::ConfirmValues() {
  if (std::exchange(m_isPreviewDue, false)) {  // the one that is shown is of older values
    TakeBackPreview();
    ShowPreview(nullptr, OverlayList::Top);
  }
  if (!FieldsDialog::UpdateDataFromControls()) return false;
  OnValuesConfirmed();
  return true;
}

bool CZR_VyrnFxDialog::UpdateDataFromControls() {
  if (!ConfirmValues() || !Prepare()) return false;
  if (m_sharedAutomatic) ZR_Settings<OutlineSettings>().fx_auto_update = *m_sharedAutomatic;
  TakeBackPreview();  // the edit is made anew, as a job
  const JobEnd end = ZR_RunEdit(*m_workspace.GetDocument(), m_editName, [this] { return Apply(); });
  // An edit that was rolled back leaves other objects than those that the dialog knows.
  if (end != JobEnd::Done) EndDialog(Answer::kCancel);
  return end == JobEnd::Done;
}
