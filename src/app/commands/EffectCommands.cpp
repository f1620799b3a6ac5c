// Takes effects away again.
#include "app/commands/CommandTable.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "workspace/LargeWork.h"
#include "workspace/Needs.h"

namespace Text {
constexpr TextId kRemoveEffects{18115};
}

static void RemoveEffects(CZR_VyrnWorkspaceUI& workspace, long) {
  CZR_VyrnSelection& selection = workspace.GetCurrentPage()->GetSelection();
  CZR_VyrnDocument& document = *workspace.GetDocument();
  ZR_RunEdit(document, CZR_String(Text::kRemoveEffects), [&] {
    selection.RemoveEffects();
    return true;
  });
}

Commands ZR_EffectCommands() {
  static constexpr Command rows[] = {
      {"mOrx"_code, RemoveEffects, [](const CommandState& state) { return state.effects > 0; }},
  };
  return rows;
}
