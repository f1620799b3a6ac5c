#include "generators/dialogs/EffectDialog.h"

#include "document/VyrnPage.h"
#include "generators/Generated.h"
#include "generators/dialogs/Fields.h"
#include "ui/WaitCursor.h"
#include "workspace/VyrnWorkspaceUI.h"

namespace Text {
constexpr TextId kNoOutline{23019};
}

EffectDialog::EffectDialog(CZR_VyrnWorkspaceUI& workspace, std::string_view editName)
    : CZR_VyrnFxDialog(workspace), m_edit(*workspace.GetDocument(), editName) {
  m_edit.GetAction().RecordAttributes(GetPage().GetSelection().GetObjects());
}

EffectPtr EffectDialog::FindEffect(const std::type_info& kind) const {
  return GetPage().GetSelection().GetCommonEffect(kind).value;
}

bool EffectDialog::Prepare() {
  const auto objects = GetPage().GetSelection().GetObjects();
  if (!ZR_CanTakeEffects(objects)) return ZR_Refuse(Text::kNoOutline);
  return ZR_GetEffectWork(objects, *MakeEffect()) <= 1 || ZR_Refuse(Text::kTooMuch);
}

bool EffectDialog::Apply() {
  const CZR_WaitCursor wait;
  ZR_GiveEffect(GetPage().GetSelection().GetObjects(), MakeEffect());
  return true;
}

void EffectDialog::UpdatePreview() {
  if (Prepare() && Apply()) m_workspace.Changed(Change::Objects);
}

bool EffectDialog::UpdateDataFromControls() {
  if (!CZR_VyrnFxDialog::UpdateDataFromControls()) return false;
  m_edit.Commit();
  return true;
}
