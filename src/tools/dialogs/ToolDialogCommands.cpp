/*
 * Ties command codes to the dialogs that move, turn and scale the selection, edit guide lines and
 * list path details. Each row of the table pairs a code with a function that builds its dialog on
 * the stack and runs it modally, and with the condition that the command needs. Path details
 * differ from the rest: their rows are worked out first, in a run that the user can stop.
 */
#include "tools/dialogs/ToolDialogCommands.h"

#include "document/VyrnPage.h"
#include "tools/dialogs/VyrnGuidelinesDialog.h"
#include "tools/dialogs/VyrnObjectMoveDialog.h"
#include "tools/dialogs/VyrnObjectRotateDialog.h"
#include "tools/dialogs/VyrnObjectScaleDialog.h"
#include "tools/dialogs/VyrnPathDetailDialog.h"
#include "workspace/LargeWork.h"
#include "workspace/Needs.h"

namespace {

using Workspace = CZR_VyrnWorkspaceUI;

// Shows the paths of the selection; without one, those of the whole page.
void ShowPathDetails(Workspace& workspace, long) {
  CZR_VyrnPage& page = *workspace.GetCurrentPage();
  CZR_VyrnObject* const all = &page.GetRoot();
  const ObjectSpan selected = page.GetSelection().GetObjects();
  // The span may point at the local `all`, as the dialog copies the object pointers into its own
  // vector.
  const ObjectSpan objects = selected.empty() ? ObjectSpan(&all, 1) : selected;
  CZR_VyrnPathDetailDialog dialog(objects);
  // When the run is stopped the rows are incomplete, so no dialog opens.
  if (!ZR_RunStoppable([&dialog] { dialog.MakeRows(); })) return;
  dialog.DoModal("CZRNS_VyrnPathDetailsWindowController");
}

template <class Dialog, const char* kLayout>
void Show(Workspace& workspace, long) {
  Dialog(workspace).DoModal(kLayout);
}

// A string literal cannot be a template argument, so the layout names that Show takes are named
// arrays with static storage.
constexpr char kRotate[] = "CZRNS_VyrnObjectRotateWindowController";
constexpr char kScale[] = "CZRNS_VyrnObjectScaleWindowController";
constexpr char kGuidelines[] = "CZRNS_VyrnGuidelinesWindowController";

}  // namespace

Commands ZR_ToolDialogCommands() {
  static constexpr Command rows[] = {
      {"mOtm"_code, Show<CZR_VyrnObjectMoveDialog, CZR_VyrnObjectMoveDialog::kLayout>, NeedsSelection},
      {"mOtr"_code, Show<CZR_VyrnObjectRotateDialog, kRotate>, NeedsSelection},
      {"mOts"_code, Show<CZR_VyrnObjectScaleDialog, kScale>, NeedsSelection},
      {"mVGe"_code, Show<CZR_VyrnGuidelinesDialog, kGuidelines>, NeedsPage},
      {"mNdt"_code, ShowPathDetails, NeedsPage},
  };
  return rows;
}
