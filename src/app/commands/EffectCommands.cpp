// Effects on objects and pictures, and what is generated.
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
      {"mOSy"_code, nullptr, NeedsSelection},

      {"mOrh"_code, nullptr, NeedsSelection},
      {"mOLt"_code, nullptr, NeedsSelection},
      {"mOlf"_code, nullptr, NeedsSelection},
      {"mOsh"_code, nullptr, NeedsSelection},
      {"mOOp"_code, nullptr, NeedsSeveral},
      {"mOPz"_code, nullptr, NeedsPage},
      {"mOBc"_code, nullptr, NeedsPage},
      {"mOQR"_code, nullptr, NeedsPage},

      {"mIsp"_code, Accept},
      {"mOBg"_code, Accept},
      {"mOBw"_code, Accept},
      {"mOTl"_code, Accept},
      {"mOWd"_code, Accept},
  };
  return rows;
}
