// Undo, the clipboard, what is selected, and the options.
#include "app/VyrnWorkspaceDialog.h"
#include "app/commands/CommandTable.h"
#include "app/commands/Needs.h"
#include "document/VyrnPage.h"
#include "document/undo/UndoManager.h"

namespace {
// "Undo (Group)"
CZR_String WithName(unsigned long text, const CZR_UndoAction_Vyrn* action) {
  return action ? CZR_String(text) + " (" + action->GetName() + ")" : CZR_String(text);
}
}  // namespace

Commands ZR_EditCommands() {
  using Workspace = CZR_VyrnWorkspaceUI;
  static constexpr auto canPaste = [](const CommandState& state) { return state.pages > 0 && state.canPaste; };
  static constexpr Command rows[] = {
      {"undV"_code, [](Workspace& workspace, long) { workspace.GetDocument()->GetUndoManager().Undo(); },
       [](const CommandState& state) { return state.canUndo; }, nullptr, 0,
       [](Workspace& workspace, long) {
         CZR_VyrnDocument* const document = workspace.GetDocument();
         return WithName(4011, document ? document->GetUndoManager().GetUndoAction() : nullptr);
       }},
      {"redV"_code, [](Workspace& workspace, long) { workspace.GetDocument()->GetUndoManager().Redo(); },
       [](const CommandState& state) { return state.canRedo; }, nullptr, 0,
       [](Workspace& workspace, long) {
         CZR_VyrnDocument* const document = workspace.GetDocument();
         return WithName(4012, document ? document->GetUndoManager().GetRedoAction() : nullptr);
       }},
      {"cut "_code, nullptr, NeedsSelection},
      {"copy"_code, nullptr, NeedsSelection},
      {"past"_code, nullptr, canPaste},
      {"mPst"_code, nullptr, canPaste},
      {"mPsf"_code, nullptr, canPaste},
      {"mLyd"_code, nullptr, NeedsSelection},
      {"sall"_code, [](Workspace& workspace, long) { workspace.GetCurrentPage()->SelectAll(); }, NeedsPage},
      {"mDsl"_code, [](Workspace& workspace, long) { workspace.GetCurrentPage()->GetSelection().Clear(); }, NeedsPage},
      {"mOdu"_code, nullptr, NeedsSelection},
      {"mOdr"_code, nullptr, NeedsSelection},
      {"pref"_code},
  };
  return rows;
}
