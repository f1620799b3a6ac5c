#include "pathops/dialogs/VyrnKnockoutDialog.h"

#include "document/VyrnPage.h"
#include "pathops/Knockout.h"
#include "workspace/LargeWork.h"

namespace Text {
constexpr TextId kKnockout{31320};
}

CZR_VyrnKnockoutDialog::CZR_VyrnKnockoutDialog(CZR_VyrnWorkspaceUI& workspace)
    : CZR_VyrnFxDialog(workspace, CZR_String(Text::kKnockout)),
      m_objects(ZR_SortedFromBack(ZR_WithoutPictures(ZR_WithWholeTexts(GetPage().GetSelection().GetObjects())))) {
  if (m_objects.size() == 1) m_objects = ZR_OpenFolders(m_objects);
}

void CZR_VyrnKnockoutDialog::InitControls() {
  static constexpr FieldRange kArrows[] = {{-10, 99, 0.05}, {-20 / 25.4, 200 / 25.4, 1}, {-20 / 2.54, 20 / 2.54, 0.1}};
  FieldRange range = kArrows[int(GetUnit())];
  range.least = -999, range.most = 999;
  AddLength("eSpc"_code, m_gap, range);
  AddPreviewControls("cPrv"_code, "bPrv"_code);
}

bool CZR_VyrnKnockoutDialog::Prepare() {
  return ZR_RunForNodes(m_objects, [this] { m_result = ZR_Knockout(m_objects, m_gap); });
}

void CZR_VyrnKnockoutDialog::UpdatePreview() {
  Prepare();
  ShowPreview(std::move(m_result), OverlayList::Over);
}

bool CZR_VyrnKnockoutDialog::Apply() {
  if (m_result) {
    GetPage().GetSelection().Clear();
    GetPage().GetSelection().Add(*ZR_ReplaceWith(m_objects, *m_objects.back(), std::move(m_result)));
  }
  return true;
}
