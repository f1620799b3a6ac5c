#include "pathops/dialogs/VyrnPierceDialog.h"

#include "core/settings/RoundLengths.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnPierceSettings.h"

namespace Text {
constexpr TextId kPierce{4097};
}

CZR_VyrnPierceDialog::CZR_VyrnPierceDialog(CZR_VyrnWorkspaceUI& workspace)
    : CZR_VyrnFxDialog(workspace, CZR_String(Text::kPierce)) {
  const auto settings = std::dynamic_pointer_cast<const CZR_VyrnPierceSettings>(
      GetPage().GetSelection().GetCommonEffect(typeid(CZR_VyrnPierceSettings)).value);
  m_spacing = settings ? settings->GetStep() : ZR_RoundIn(GetUnit(), CZR_VyrnPierceSettings().GetStep());
}

void CZR_VyrnPierceDialog::InitControls() {
  const double perInch = ZR_GetUnitInfo(GetUnit()).perInch;
  AddLength("eSpc"_code, m_spacing,
            {.min = 0.001 / perInch, .max = 99 / perInch, .step = 0.1, .least = FieldRange::kAboveZero});
  AddPreviewControls("cPrv"_code, "bPrv"_code);
}

bool CZR_VyrnPierceDialog::Apply() {
  CZR_VyrnSelection& selection = GetPage().GetSelection();
  selection.SetEffect(std::make_shared<CZR_VyrnPierceSettings>(m_spacing));
  return true;
}
