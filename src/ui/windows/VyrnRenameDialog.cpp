#include "ui/windows/VyrnRenameDialog.h"

std::optional<CZR_String> CZR_VyrnRenameDialog::Ask(CZR_VyrnRenameRequest request) {
  CZR_VyrnRenameDialog dialog(std::move(request));
  if (dialog.DoModal("CZRNS_VyrnRenameWindowController") != Answer::kOk) return std::nullopt;
  return dialog.m_request.name;
}

void CZR_VyrnRenameDialog::UpdateControlsFromData() {
  SetTitle(CZR_String(m_request.title));
  m_label.SetText(CZR_String(m_request.label));
  m_name.SetText(m_request.name);
  m_name.SelectAllText();
}

bool CZR_VyrnRenameDialog::UpdateDataFromControls() {
  m_request.name = m_name.GetText();
  return !m_request.accepts || m_request.accepts(m_request.name);
}
