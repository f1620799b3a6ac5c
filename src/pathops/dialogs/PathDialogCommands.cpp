#include "pathops/dialogs/PathDialogCommands.h"

#include "core/MessageBox.h"
#include "core/settings/RoundLengths.h"
#include "core/text/SharedTexts.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"
#include "document/objects/VyrnPierceSettings.h"
#include "effects/dialogs/VyrnFxDialog.h"
#include "pathops/Knockout.h"
#include "workspace/LargeWork.h"
#include "workspace/Needs.h"

namespace Text {
constexpr TextId kPierce{4097};
constexpr TextId kKnockout{31320};
}  // namespace Text

namespace {

// Cuts the frontmost selected object out of the others.
class CZR_VyrnKnockoutDialog : public CZR_VyrnFxDialog {
 public:
  explicit CZR_VyrnKnockoutDialog(CZR_VyrnWorkspaceUI& workspace)
      : CZR_VyrnFxDialog(workspace, CZR_String(Text::kKnockout)),
        m_objects(ZR_SortedFromBack(ZR_WithoutPictures(ZR_WithWholeTexts(GetPage().GetSelection().GetObjects())))) {
    if (m_objects.size() == 1) m_objects = ZR_OpenFolders(m_objects);
  }

 private:
  void InitControls() override {
    // How far the arrows go, in each unit. More can be typed.
    static constexpr FieldRange kArrows[] = {
        {-10, 99, 0.05}, {-20 / 25.4, 200 / 25.4, 1}, {-20 / 2.54, 20 / 2.54, 0.1}};
    FieldRange range = kArrows[int(GetUnit())];
    range.least = -999;
    range.most = 999;
    AddLength("eSpc"_code, m_gap, range);
    AddPreviewControls("cPrv"_code, "bPrv"_code);
  }

  bool Prepare() override {
    return ZR_RunStoppable([this] { m_result = ZR_Knockout(m_objects, m_gap); });
  }

  void UpdatePreview() override {
    Prepare();
    ShowPreview(std::move(m_result), OverlayList::Over);
  }

  bool Apply() override {
    if (m_result) {
      GetPage().GetSelection().Clear();
      GetPage().GetSelection().Add(*ZR_ReplaceWith(m_objects, *m_objects.back(), std::move(m_result)));
    }
    return true;
  }

  ObjectList m_objects;  // from the back
  double m_gap = 0;      // inches
  ObjectPtr m_result;
};

// Has the selected objects pierced in equal steps along their outlines.
class CZR_VyrnPierceDialog : public CZR_VyrnFxDialog {
 public:
  explicit CZR_VyrnPierceDialog(CZR_VyrnWorkspaceUI& workspace)
      : CZR_VyrnFxDialog(workspace, CZR_String(Text::kPierce)) {
    const auto settings = std::dynamic_pointer_cast<const CZR_VyrnPierceSettings>(
        GetPage().GetSelection().GetCommonEffect(typeid(CZR_VyrnPierceSettings)).value);
    m_spacing = settings ? settings->GetStep() : ZR_RoundIn(GetUnit(), CZR_VyrnPierceSettings().GetStep());
  }

 private:
  void InitControls() override {
    const double perInch = ZR_GetUnitInfo(GetUnit()).perInch;
    AddLength("eSpc"_code, m_spacing,
              {.min = 0.001 / perInch, .max = 99 / perInch, .step = 0.1, .least = FieldRange::kAboveZero});
    AddPreviewControls("cPrv"_code, "bPrv"_code);
  }

  void UpdatePreview() override { PreviewByApplying(); }

  bool Apply() override {
    GetPage().GetSelection().SetEffect(std::make_shared<CZR_VyrnPierceSettings>(m_spacing));
    return true;
  }

  double m_spacing;  // inches
};

void Knockout(CZR_VyrnWorkspaceUI& workspace, long) {
  const ObjectSpan selected = workspace.GetCurrentPage()->GetSelection().GetObjects();
  if (ZR_HavePictures(selected) && ZR_WithoutPictures(selected).size() < 2) return ZR_MessageBoxById(Text::kNoPictures);
  CZR_VyrnKnockoutDialog(workspace).DoModal("CZRNS_VyrnKnockoutWindowController");
}

void Pierce(CZR_VyrnWorkspaceUI& workspace, long) {
  CZR_VyrnPierceDialog(workspace).DoModal("CZRNS_VyrnPierceWindowController");
}

}  // namespace

Commands ZR_PathDialogCommands() {
  static constexpr Command rows[] = {
      {"mNof"_code, ZR_OpenOffsetDialog, NeedsSelection},
      {"mNsm"_code, ZR_OpenSimplifyDialog, NeedsSelection},
      {"mOKn"_code, Knockout, NeedsSeveral},
      {"mOpc"_code, Pierce, NeedsSelection},
      {"mONs"_code, ZR_OpenNestDialog, NeedsPage},
  };
  return rows;
}
