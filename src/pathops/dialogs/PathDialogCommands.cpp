#include "pathops/dialogs/PathDialogCommands.h"

#include "core/MessageBox.h"
#include "core/text/SharedTexts.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"
#include "pathops/dialogs/VyrnFxDialog_Nest.h"
#include "pathops/dialogs/VyrnKnockoutDialog.h"
#include "pathops/dialogs/VyrnPathOffsetDialog.h"
#include "pathops/dialogs/VyrnPierceDialog.h"
#include "pathops/dialogs/VyrnSimplifyDialog.h"
#include "workspace/Needs.h"

namespace Text {
constexpr TextId kOnlyPictures{31300};
}

template <class Dialog>
static void Open(CZR_VyrnWorkspaceUI& workspace, long) {
  Dialog(workspace).DoModal(Dialog::kLayout);
}

static void Offset(CZR_VyrnWorkspaceUI& workspace, long) {
  const auto isPicture = [](const CZR_VyrnObject* object) { return object->GetKind() == ObjectKind::Image; };
  if (std::ranges::all_of(workspace.GetCurrentPage()->GetSelection().GetObjects(), isPicture))
    return ZR_MessageBoxById(Text::kOnlyPictures);
  Open<CZR_VyrnPathOffsetDialog>(workspace, 0);
}

static void Knockout(CZR_VyrnWorkspaceUI& workspace, long) {
  const ObjectSpan selected = workspace.GetCurrentPage()->GetSelection().GetObjects();
  if (ZR_HavePictures(selected) && ZR_WithoutPictures(selected).size() < 2) return ZR_MessageBoxById(Text::kNoPictures);
  Open<CZR_VyrnKnockoutDialog>(workspace, 0);
}

Commands ZR_PathDialogCommands() {
  static constexpr Command rows[] = {
      {"mNof"_code, Offset, NeedsSelection},
      {"mNsm"_code, Open<CZR_VyrnSimplifyDialog>, NeedsSelection},
      {"mOKn"_code, Knockout, NeedsSeveral},
      {"mOpc"_code, Open<CZR_VyrnPierceDialog>, NeedsSelection},
      {"mONs"_code, Open<CZR_VyrnFxDialog_Nest>, NeedsPage},
  };
  return rows;
}
