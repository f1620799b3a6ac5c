// Cutters, and what they are sent.
#include "app/VyrnWorkspaceDialog.h"
#include "app/commands/CommandTable.h"
#include "app/documents/Pages.h"
#include "core/settings/Settings.h"
#include "cutting/dialogs/VyrnCutUI.h"
#include "cutting/dialogs/presets/VyrnEditMaterialPresetDialog.h"
#include "cutting/dialogs/presets/VyrnPenColorDialog.h"
#include "cutting/dialogs/setup/VyrnCutterManagerDialog.h"
#include "cutting/models/VyrnCutterList.h"
#include "workspace/Needs.h"

namespace Text {
constexpr TextId kCutWith{1340};
constexpr TextId kCutItem{1341};
constexpr TextId kMatSize{4523};
}  // namespace Text

namespace {

using Workspace = CZR_VyrnWorkspaceUI;

std::vector<CZR_String> CutterNames(Workspace&) {
  std::vector<CZR_String> names;
  for (const CZR_VyrnCutter* const cutter : ZR_UserCutters().GetCutters()) names.push_back(ZR_GetFullName(*cutter));
  return names;
}

void ChooseCutter(Workspace& workspace, long index) {
  if (!ZR_UserCutters().SetCurrent(ZR_UserCutters().GetAt(std::size_t(index)))) return;
  ZR_MainWindow(workspace).OnCurrentCutterChanged();
  ZR_StoreSettings();  // if it fails, the end of the program tries again
}

void ShowCutterManager(Workspace& workspace, long leadsOn) {
  CZR_VyrnCutterManagerDialog dialog(leadsOn != 0);
  const bool isDone = dialog.Run() == Answer::kOk;
  if (!dialog.HasChanged()) return;
  ZR_MainWindow(workspace).OnCurrentCutterChanged();
  ZR_StoreSettings();  // if it fails, the end of the program tries again
  if (!isDone) return;
  CZR_VyrnDocument* const document = workspace.GetDocument();
  if (const std::optional<MatSize> mat = dialog.GetWantedMat(); mat && document) {
    ZR_EditMat(*document, CZR_String(Text::kMatSize), [&](CZR_VyrnDocument& edited) { edited.SetMatSizeUnits(*mat); });
    ZR_MainWindow(workspace).FitMat();
  }
}

bool IsCurrentCutter(Workspace&, long index) {
  return ZR_UserCutters().GetCurrent() == ZR_UserCutters().GetAt(std::size_t(index));
}

void Launch(Workspace& workspace, long road) { ZR_StartCut(workspace, CutRoad(road)); }
void MoveMat(Workspace& workspace, long task) { ZR_MoveMat(workspace, MatTask(task)); }

// A laser would burn what these commands only show, and has no mat to load.
bool NeedsPlotter(const CommandState& state) {
  const CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
  return NeedsPage(state) && !(cutter && cutter->GetBrand().IsLaser());
}

CZR_String CutTitle(Workspace&, long) {
  const CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
  return cutter ? CZR_String(Text::kCutWith) + ZR_GetFullName(*cutter) + "…" : CZR_String(Text::kCutItem);
}

}  // namespace

Commands ZR_CutterCommands() {
  static constexpr Command rows[] = {
      {.code = "mCut"_code, .run = Launch, .enabled = NeedsPage, .arg = long(CutRoad::Cut), .title = CutTitle},
      {"mPrv"_code, [](Workspace& workspace, long) { workspace.GetMatView().ShowOutputPreview(); }, NeedsPage},
      {.code = "mClz"_code, .run = Launch, .enabled = NeedsPlotter, .arg = long(CutRoad::LaserPass)},
      {.code = "mMTt"_code, .run = MoveMat, .enabled = NeedsPlotter, .arg = long(MatTask::LoadOrFeedOut)},
      {.code = "mMTl"_code, .run = MoveMat, .enabled = NeedsPlotter, .arg = long(MatTask::Load)},
      {.code = "mMTu"_code, .run = MoveMat, .enabled = NeedsPlotter, .arg = long(MatTask::FeedOut)},
      {"mMgC"_code, ShowCutterManager},
      {.code = "mMgN"_code, .run = ShowCutterManager, .arg = true},  // for a cut that waits for its cutter
      {.code = 6600, .run = ChooseCutter, .checked = IsCurrentCutter, .entries = CutterNames},
      // The side bar's buttons send these.
      {"mSpn"_code, [](Workspace& workspace, long) { ZR_ChooseStrokePen(workspace); }, NeedsPage},
      {"bPrs"_code, [](Workspace& workspace, long) { ZR_EditPresetOfSelection(workspace); }, NeedsSelection},
  };
  return rows;
}
