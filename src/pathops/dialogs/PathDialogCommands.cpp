#include "pathops/dialogs/PathDialogCommands.h"

#include "pathops/dialogs/VyrnFxDialog_Nest.h"
#include "pathops/dialogs/VyrnKnockoutDialog.h"
#include "pathops/dialogs/VyrnPathOffsetDialog.h"
#include "pathops/dialogs/VyrnPierceDialog.h"
#include "pathops/dialogs/VyrnSimplifyDialog.h"
#include "workspace/Needs.h"

template <class Dialog>
static void Open(CZR_VyrnWorkspaceUI& workspace, long) {
  Dialog(workspace).DoModal(Dialog::kLayout);
}

Commands ZR_PathDialogCommands() {
  static constexpr Command rows[] = {
      {"mNof"_code, Open<CZR_VyrnPathOffsetDialog>, NeedsSelection},
      {"mNsm"_code, Open<CZR_VyrnSimplifyDialog>, NeedsSelection},
      {"mOKn"_code, Open<CZR_VyrnKnockoutDialog>, NeedsSeveral},
      {"mOpc"_code, Open<CZR_VyrnPierceDialog>, NeedsSelection},
      {"mONs"_code, Open<CZR_VyrnFxDialog_Nest>, NeedsPage},
  };
  return rows;
}
