// Takes effects away again.
#include "app/commands/CommandTable.h"
#include "document/VyrnPage.h"
#include "document/undo/EditScope.h"
#include "workspace/Needs.h"

static void RemoveEffects(CZR_VyrnWorkspaceUI& workspace, long) {
  CZR_VyrnSelection& selection = workspace.GetCurrentPage()->GetSelection();
  EditScope edit(*workspace.GetDocument(), "FX");
  edit.GetAction().RecordAttributes(selection.GetObjects());
  selection.RemoveEffects();
  edit.Commit();
}

Commands ZR_EffectCommands() {
  static constexpr Command rows[] = {
      {"mOrx"_code, RemoveEffects, [](const CommandState& state) { return state.effects > 0; }},

      {"mIsp"_code, Accept},
      {"mOBg"_code, Accept},
      {"mOBw"_code, Accept},
  };
  return rows;
}
