#include "pathops/dialogs/VyrnPierceDialog.h"

#include "document/VyrnPage.h"
#include "document/objects/VyrnObjectPierce.h"
#include "workspace/VyrnWorkspaceUI.h"

namespace Text {
constexpr TextId kPierce{4097};
}

CZR_VyrnPierceDialog::CZR_VyrnPierceDialog(CZR_VyrnWorkspaceUI& workspace)
    : CZR_VyrnFxDialog(workspace), m_edit(*workspace.GetDocument(), CZR_String(Text::kPierce)) {
  const CZR_VyrnSelection& selection = GetPage().GetSelection();
  m_edit.GetAction().RecordAttributes(selection.GetObjects());
  const auto settings = std::dynamic_pointer_cast<const CZR_VyrnPierceSettings>(
      selection.GetCommonEffect(typeid(CZR_VyrnPierceSettings)).value);
  m_spacing = settings ? settings->GetStep() : CZR_VyrnPierceSettings().GetStep();
}

void CZR_VyrnPierceDialog::InitControls() {
  const double perInch = ZR_GetUnitInfo(GetUnit()).perInch;
  AddLength("eSpc"_code, m_spacing,
            {.min = 0.001 / perInch, .max = 99 / perInch, .step = 0.1, .least = FieldRange::kAboveZero});
  AddPreviewControls("cPrv"_code, "bPrv"_code, m_isAutomatic);
}

bool CZR_VyrnPierceDialog::Apply() {
  GetPage().GetSelection().SetEffect(std::make_shared<CZR_VyrnPierceSettings>(m_spacing));
  return true;
}

void CZR_VyrnPierceDialog::UpdatePreview() {
  Apply();
  m_workspace.Changed(Change::Objects);
}

bool CZR_VyrnPierceDialog::UpdateDataFromControls() {
  if (!CZR_VyrnFxDialog::UpdateDataFromControls()) return false;
  m_edit.Commit();
  return true;
}
