#include "app/dialogs/VyrnManageWorkspaceDialog.h"

#include "app/dialogs/VyrnSaveWorkspaceDialog.h"
#include "core/MessageBox.h"
#include "core/settings/groups/WindowSettings.h"

namespace Text {
constexpr TextId kDeleteLayout{1153};
constexpr TextId kAskDeleteLayout{3176};
}  // namespace Text

void CZR_VyrnManageWorkspaceDialog::InitControls() {
  AttachControls({{"lvWn"_code, &m_list}, {"bWrn"_code, &m_rename}, {"bWdl"_code, &m_delete}});
}

void CZR_VyrnManageWorkspaceDialog::SetupControls() {
  m_list.m_OnDeleteKey.Add([this](int) { Delete(); });
  m_list.m_OnDoubleClick.Add([this](int) { Rename(); });
}

void CZR_VyrnManageWorkspaceDialog::UpdateControlsFromData() {
  std::vector<CZR_ListViewRow> rows;
  for (const CZR_VyrnWorkspaceLayout& layout : ZR_Settings<WindowSettings>().workspaces)
    rows.push_back({.cells = {{.text = layout.name}}});
  m_list.SetRows(std::move(rows));
  Select(-1);
}

void CZR_VyrnManageWorkspaceDialog::Select(int row) {
  m_list.SelectRow(row);
  EnableButtons();
}

void CZR_VyrnManageWorkspaceDialog::EnableButtons() {
  m_rename.Enable(m_list.GetSelectedItem() >= 0);
  m_delete.Enable(m_list.GetSelectedItem() >= 0);
}

bool CZR_VyrnManageWorkspaceDialog::OnCommand(Code command) {
  if (command == m_rename.GetCode()) {
    Rename();
  } else if (command == m_delete.GetCode()) {
    Delete();
  } else if (command == m_list.GetCode()) {
    EnableButtons();
  } else {
    return CZR_Dialog::OnCommand(command);
  }
  return true;
}

void CZR_VyrnManageWorkspaceDialog::Rename() {
  const int selected = m_list.GetSelectedItem();
  if (selected < 0) return;
  CZR_String& name = ZR_Settings<WindowSettings>().workspaces[std::size_t(selected)].name;
  CZR_VyrnRenameWorkspaceDialog dialog(name);
  if (!dialog.Run()) return;
  name = dialog.GetName();
  UpdateControlsFromData();
  Select(selected);
}

void CZR_VyrnManageWorkspaceDialog::Delete() {
  const int selected = m_list.GetSelectedItem();
  if (selected < 0) return;
  CZR_MessageBox box{.flags = ZR_MB_YESNO | ZR_MB_ICONWARNING, .title = CZR_String(Text::kDeleteLayout)};
  box.text = ZR_FormatText(CZR_String(Text::kAskDeleteLayout),
                           ZR_Settings<WindowSettings>().workspaces[std::size_t(selected)].name);
  if (box.Show() != Answer::kOk) return;
  ZR_Settings<WindowSettings>().RemoveWorkspaceLayout(std::size_t(selected));
  UpdateControlsFromData();
}
