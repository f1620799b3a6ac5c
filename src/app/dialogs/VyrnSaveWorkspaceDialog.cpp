#include "app/dialogs/VyrnSaveWorkspaceDialog.h"

#include "core/MessageBox.h"
#include "core/resources/Resources.h"
#include "core/settings/groups/WindowSettings.h"
#include "core/text/SharedTexts.h"

namespace Text {
constexpr TextId kAskReplaceLayout{3025};
}  // namespace Text

void CZR_VyrnSaveWorkspaceDialog::UpdateControlsFromData() {
  m_edit.SetText(m_name);
  m_edit.SelectAllText();
}

bool CZR_VyrnSaveWorkspaceDialog::UpdateDataFromControls() {
  CZR_String name = m_edit.GetText();
  name.Trim();
  if (name.empty()) {
    ZR_MessageBoxById(Text::kNameMissing);
    return false;
  }
  if (!MayTake(name)) return false;
  m_name = name;
  return true;
}

bool CZR_VyrnSaveWorkspaceDialog::MayTake(const CZR_String& name) {
  if (!ZR_Settings<WindowSettings>().FindWorkspaceLayout(name)) return true;
  const CZR_MessageBox box{.flags = ZR_MB_YESNO | ZR_MB_ICONWARNING,
                           .title = CZR_String(Text::kProduct),
                           .text = CZR_String(Text::kAskReplaceLayout)};
  return box.Show() == Answer::kOk;
}

void CZR_VyrnRenameWorkspaceDialog::SetupControls() { SetTitle(ZR_TranslateText("Rename Layout")); }

bool CZR_VyrnRenameWorkspaceDialog::MayTake(const CZR_String& name) {
  if (ZR_IsEqualNoCase(name, m_old) || !ZR_Settings<WindowSettings>().FindWorkspaceLayout(name)) return true;
  CZR_MessageBox{.flags = ZR_MB_OK | ZR_MB_ICONERROR,
                 .title = CZR_String(Text::kProduct),
                 .text = ZR_TranslateText("Another layout has this name already.")}
      .Show();
  return false;
}
