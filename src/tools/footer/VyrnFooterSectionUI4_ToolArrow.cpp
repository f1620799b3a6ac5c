#include "tools/footer/VyrnFooterSectionUI4_ToolArrow.h"

#include "canvas/VyrnControlMatUI.h"
#include "core/settings/groups/ViewSettings.h"
#include "workspace/VyrnWorkspaceUI.h"

void CZR_VyrnFooterSectionUI4_ToolArrow::UpdateControlsFromData() {
  m_grips.SetCurSel(static_cast<int>(ZR_Settings<ViewSettings>().grip_mode));
}

bool CZR_VyrnFooterSectionUI4_ToolArrow::OnCommand(Code command) {
  if (command != m_grips.GetCode()) return false;
  const int chosen = m_grips.GetCurSel();
  if (chosen < 0) return true;
  ZR_Settings<ViewSettings>().grip_mode = Grips(chosen);
  m_workspace.GetMatView().SetGripMode(Grips(chosen) == Grips::Advanced ? GripMode::Scale : GripMode::Basic);
  m_workspace.GetMatView().SetFocus();  // otherwise the list takes the letters that choose tools
  return true;
}
