#include "cutting/dialogs/CutTools.h"

#include "cutting/dialogs/DeviceMessages.h"
#include "cutting/dialogs/JobPrompts.h"
#include "cutting/dialogs/VyrnCutUI.h"
#include "cutting/dialogs/cut/MakersCutting.h"
#include "cutting/dialogs/cut/VyrnCutSettings2Dialog.h"
#include "cutting/dialogs/jog/ReplaceTool.h"
#include "cutting/dialogs/layout/VyrnTilingDialog.h"
#include "cutting/dialogs/layout/VyrnWeedDialog.h"
#include "cutting/dialogs/setup/Firmware.h"
#include "cutting/dialogs/setup/TrialDialogs.h"
#include "cutting/dialogs/setup/VyrnCutterSettingsDialog.h"
#include "cutting/models/VyrnCutterList.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"
#include "document/undo/EditScope.h"
#include "pathops/Inputs.h"
#include "workspace/DisplayUnit.h"
#include "workspace/Needs.h"

namespace Text {
constexpr TextId kWeeding{20501}, kNothingToWeed{20502}, kHasNoSettings{20522};
}

namespace {

using Workspace = CZR_VyrnWorkspaceUI;

// True: all that the page has to cut is selected.
bool IsAllSelected(const CZR_VyrnPage& page) {
  bool isAll = true;
  page.GetRoot().Walk([&](const CZR_VyrnObject& object) {
    if (object.IsSelected() || !object.IsVisible() || ZR_IsWeeding(object)) return false;
    isAll = isAll && !object.GetPathList().HasDrawablePath();
    return isAll;
  });
  return isAll;
}

// True also for a group of nothing but weeding lines.
bool IsAllWeeding(const CZR_VyrnObject& object) {
  const auto& members = object.GetChildren();
  return ZR_IsWeeding(object) ||
         (!members.empty() && std::ranges::all_of(members, [](const ObjectPtr& each) { return IsAllWeeding(*each); }));
}

// The page's weeding lines; with `around`, only those that overlap it.
ObjectList FindOldWeeding(CZR_VyrnPage& page, const std::optional<CZR_DoubleRect>& around) {
  ObjectList old;
  page.GetRoot().Walk([&](CZR_VyrnObject& object) {
    if (ZR_IsWeeding(object) && (!around || around->Overlaps(object.GetBounds()))) old.push_back(&object);
  });
  return old;
}

// Lays weeding lines around the selection or, without one, around all of the page. Lines around all are cut with each
// colour: as a colour of their own they would be cut into an empty sheet.
void AddWeeding(Workspace& workspace, long) {
  CZR_VyrnPage& page = *workspace.GetCurrentPage();
  ObjectList selected = ZR_SortedFromBack(page.GetSelection().GetObjects());  // as they are drawn
  std::erase_if(selected, [](const CZR_VyrnObject* object) { return IsAllWeeding(*object); });
  const ObjectList objects = selected.empty() ? ObjectList{&page.GetRoot()} : selected;
  CZR_VyrnObjectWeedBox box;
  if (!box.Build(objects, {})) return ZR_TellOfCutter(Text::kNothingToWeed);
  ObjectPtr shape = ZR_LayWeedingLines(objects, ZR_GetDisplayUnit(workspace), box) ? box.CreateWeedShape() : nullptr;
  if (!shape) return;
  const bool isForAll = selected.empty() || IsAllSelected(page);
  if (isForAll) shape->SetCutDrawType(CutDrawType::ColorLayerKeyCut);
  EditScope edit(*workspace.GetDocument(), CZR_String(Text::kWeeding));
  page.DeleteObjects(FindOldWeeding(page, isForAll ? std::nullopt : box.GetBox()));
  workspace.AddObjectToPage(std::move(shape), {.where = Placing::AsItIs});
  // The artwork is moved and cut with its weeding lines.
  for (CZR_VyrnObject* const object : selected) page.GetSelection().Add(*object);
  edit.Commit();
}

// The values that a test cut has shown to be right replace those that the project was last cut with.
void KeepTriedValues(CutSession& session) {
  const CZR_String key = session.cutter.GetPlanKey();
  auto& materials = session.document.GetCutPlan().materials;
  for (const PlanKey& name : {PlanKey(key), PlanKey(key, session.document.GetCurrentPage()->GetNumber())}) {
    const auto material = materials.find(name);
    if (material == materials.end()) continue;
    material->second = session.cutter.GetSettings().DescribeMaterial();
    ZR_MarkNoted(session.document);
  }
}

// Asks before a job for what the user has to change, or whether to go on.
Code PromptForJob(CutSession& session) {
  const CZR_VyrnCutJob& job = session.jobs.GetJobs()[session.job];
  if (job.tools[0].promptsForBlade && !job.pen && session.jobs.CountJobStops() < 2) {
    InsertToolDialog blade(session.cutter, session.jobs, session.job);
    return blade.Run() == Answer::kOk ? CutAnswer::kCutJob : CutAnswer::kStop;
  }
  std::function<void()> moveMat;
  if (session.GetDevice() && session.GetDevice()->MovesMat())
    moveMat = [&session] { EclipsHead(session).MoveMat(true); };
  CZR_VyrnCutColorJobDialog4 prompt(session.document, session.cutter, session.jobs, session.job, session.isFollowing,
                                    moveMat);
  return prompt.Run();
}

void ShowSettings(Workspace& workspace, long) {
  const CZR_VyrnCutter* const cutter = ZR_UserCutters().GetCurrent();
  if (cutter && !ZR_HasCutDialog(*cutter, CutDialog::Settings)) return ZR_TellOfCutter(Text::kHasNoSettings);
  ZR_StartCut(workspace, CutRoad::Settings);
}

}  // namespace

Commands ZR_CutToolCommands() {
  static constexpr Command rows[] = {
      {"mOTl"_code, [](Workspace& workspace, long) { ZR_LayOutTiles(workspace); }, NeedsPage},
      {"mOWd"_code, AddWeeding, NeedsPage},
      {"mCtS"_code, ShowSettings, NeedsPage},
      {"mUsb"_code, [](Workspace&, long) { CZR_VyrnInstallUsbDriverDialog().Run(); }},
  };
  return rows;
}

void ZR_AddCutToolDialogs() {
  ZR_CutDialogs()[CutDialog::Cut] = [](CutSession& session) { return CZR_VyrnCutSettings2Dialog(session).Run(); };
  ZR_CutDialogs()[CutDialog::Settings] = [](CutSession& session) {
    return CZR_VyrnCutterSettingsDialog(session.cutter, &session.document, ZR_GetDisplayUnit(session.workspace)).Run();
  };
  ZR_CutDialogs()[CutDialog::NextJob] = PromptForJob;
  ZR_CutDialogs()[CutDialog::TestCut] = [](CutSession& session) {
    CZR_VyrnDevice* const device = session.GetDevice();
    const Code end = device ? CZR_VyrnCutterTestCutDialog(*device).Run() : Answer::kCancel;
    if (end == Answer::kOk) KeepTriedValues(session);
    return end;
  };
  ZR_CutDialogs()[CutDialog::ReplaceTool] = [](CutSession& session) {
    CZR_VyrnDevice* const device = session.GetDevice();
    return device ? ZR_ReplaceTool(*device, session.document) : Answer::kCancel;
  };
}
