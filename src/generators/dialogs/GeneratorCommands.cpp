#include "generators/dialogs/GeneratorCommands.h"

#include "generators/dialogs/Dialogs.h"
#include "workspace/Needs.h"

template <auto kRun>
static void Open(CZR_VyrnWorkspaceUI& workspace, long) {
  kRun(workspace);
}

Commands ZR_GeneratorCommands() {
  static constexpr Command rows[] = {
      {"mOrh"_code, Open<ZR_RunRhinestoneDialog>, NeedsSelection},
      {"mOLt"_code, Open<ZR_RunLatticeDialog>, NeedsSelection},
      {"mOlf"_code, Open<ZR_RunLineFillDialog>, NeedsSelection},
      {"mFgr"_code, Open<ZR_RunGradientDialog>, NeedsPage},
      {"mOsh"_code, Open<ZR_RunShadowLayerDialog>, NeedsSelection},
      {"mOdu"_code, Open<ZR_RunDuplicateDialog>, NeedsSelection},
      {"mOdr"_code, Open<ZR_RunRotatedDuplicateDialog>, NeedsSelection},
      {"mOOp"_code, Open<ZR_RunObjectOnPathDialog>, NeedsSeveral},
      {"mOSy"_code, Open<ZR_RunMirrorDialog>, NeedsSelection},
      {"mOPz"_code, Open<ZR_RunPuzzleDialog>, NeedsPage},
      {"mOQR"_code, Open<ZR_RunQrCodeDialog>, NeedsPage},
      {"mOBc"_code, Open<ZR_RunBarCodeDialog>, NeedsPage},
  };
  return rows;
}
