/*
 * Ties a command code to a modal run of the trace dialog, which gets its memory from ZR_State.
 */
#include "trace/dialogs/TraceCommands.h"

#include "core/State.h"
#include "trace/dialogs/VyrnAutotrace4Dialog.h"
#include "workspace/Needs.h"

namespace {

void OpenTraceDialog(CZR_VyrnWorkspaceUI& workspace, long) {
  CZR_VyrnAutotrace4Dialog(workspace, ZR_State<TraceDialogMemory>()).Run();
}

}  // namespace

Commands ZR_TraceCommands() {
  static constexpr Command rows[] = {
      {"mTbm"_code, OpenTraceDialog, NeedsPage},
  };
  return rows;
}
