#include "printcut/dialogs/PrintCutCommands.h"

#include "core/MessageBox.h"
#include "cutting/dialogs/DeviceMessages.h"
#include "cutting/dialogs/VyrnCutUI.h"
#include "cutting/models/VyrnCutterList.h"
#include "printcut/dialogs/CalibrateDialog.h"
#include "printcut/dialogs/MarkWizard.h"
#include "printcut/dialogs/Photographs.h"
#include "printcut/dialogs/SetOriginDialog.h"
#include "workspace/Needs.h"

namespace {

using Workspace = CZR_VyrnWorkspaceUI;

void Launch(Workspace& workspace, long road) { ZR_StartCut(workspace, CutRoad(road)); }

// True also without a cutter: these commands then ask for one.
template <bool (*kCan)(const CZR_VyrnCutter&)>
bool NeedsCutterThat(const CommandState& state) {
  const CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
  return NeedsPage(state) && (!cutter || kCan(*cutter));
}

bool CanCalibrate(const CZR_VyrnCutter& cutter) {
  return cutter.GetSettings().GetMarkKind() != MarkKind::None && ZR_HasCutDialog(cutter, CutDialog::CalibrateEdit);
}

void CalibrateOrigin(Workspace&, long) {
  const CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
  if (!cutter) return;
  if (cutter->GetTraits().pad == PadKind::Eclips2) return ZR_MessageBoxById(Text::kCannotDrive);
  CZR_MessageBox{ZR_MB_OK | ZR_MB_ICONINFO, "Calibrate Origin", "This option is for the Sizzix eclips2 only"}.Show();
}

// A list, since only one model has the item.
std::vector<CZR_String> ScannerNames(Workspace&) {
  const CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
  if (!cutter || !cutter->GetTraits().markLayout->knowsScannedSheet) return {};
  return {"KOV Sirvan"};
}

}  // namespace

Commands ZR_PrintCutCommands() {
  static constexpr Command rows[] = {
      {.code = "mP2c"_code,
       .run = Launch,
       .enabled = NeedsCutterThat<ZR_CanPrintAndCut>,
       .arg = long(CutRoad::PrintAndCut)},
      {.code = "mClb"_code, .run = Launch, .enabled = NeedsCutterThat<CanCalibrate>, .arg = long(CutRoad::Calibrate)},
      {"mClo"_code, CalibrateOrigin, NeedsPage},
      {"mS2C"_code, [](Workspace& workspace, long) { ZR_RunScanCutDialog(workspace); }, NeedsPage},
      {.code = "mISn"_code,
       .run = [](Workspace& workspace, long) { ZR_RunKovIScanDialog(workspace); },
       .enabled = NeedsPage,
       .entries = ScannerNames},
  };
  return rows;
}

void ZR_AddPrintCutDialogs() {
  ZR_CutDialogs().insert({{CutDialog::PrintCut, ZR_RunPrint2CutDialog},
                          {CutDialog::PrintCutMarks, ZR_RunAutoPrint2CutDialog},
                          {CutDialog::SetOrigin, ZR_RunSetOriginDialog},
                          {CutDialog::CalibrateEdit, ZR_RunCalibrateEditDialog}});
}
