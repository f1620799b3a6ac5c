// What is shown of the mat, its guide lines, and what dragged objects snap to.
#include "app/commands/CommandTable.h"
#include "canvas/VyrnControlMatUI.h"
#include "core/settings/groups/ViewSettings.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/undo/EditScope.h"
#include "workspace/Needs.h"

namespace {

using Workspace = CZR_VyrnWorkspaceUI;

double GetZoom(Workspace& workspace) { return workspace.GetDocument()->GetZoom(); }

void ZoomTo(Workspace& workspace, double zoom) {
  if (workspace.GetDocument()->SetZoom(zoom)) workspace.Changed(Change::Mat);
}

// The document takes over the zoom that the view has chosen.
void Zoomed(Workspace& workspace) { ZoomTo(workspace, workspace.GetMatView().GetGeometry().GetZoom()); }

void ZoomToSelection(Workspace& workspace, long) {
  CZR_DoubleRect bounds = workspace.GetCurrentPage()->GetSelection().GetBounds();
  CZR_VyrnControlMatUI& mat = workspace.GetMatView();
  constexpr double kRoom = 48;  // on every side, of 96 units an inch
  if (!(bounds.Width() > 0 && bounds.Height() > 0)) return mat.FitMat();
  mat.ZoomToRect({bounds.left - kRoom, bounds.top - kRoom, bounds.right + kRoom, bounds.bottom + kRoom});
  Zoomed(workspace);
}

void ShowGuides(Workspace& workspace, long shown) {
  ZR_Settings<ViewSettings>().show_guidelines = shown;  // for new pages
  if (std::exchange(workspace.GetCurrentPage()->showGuides, shown) != shown) ZR_MarkChanged(*workspace.GetDocument());
  workspace.Changed(Change::Mat | Change::Settings);
}

bool AreGuidesShown(Workspace& workspace, long shown) {
  const CZR_VyrnPage* const page = workspace.GetCurrentPage();
  return page && page->showGuides == bool(shown);
}

template <class Edit>
void EditGuides(Workspace& workspace, Edit edit) {
  CZR_VyrnSnapGuides& guides = workspace.GetCurrentPage()->GetSnapGuides();
  if (guides.CopyGuides().empty()) return;
  edit(guides);
  ZR_MarkChanged(*workspace.GetDocument());
  workspace.Changed(Change::Mat);
}

void LockGuides(Workspace& workspace, long locked) {
  EditGuides(workspace, [locked](CZR_VyrnSnapGuides& guides) { guides.SetAllGuidesLocked(locked); });
}

void ClearGuides(Workspace& workspace, long) {
  EditGuides(workspace, [](CZR_VyrnSnapGuides& guides) { guides.ClearGuides(); });
}

}  // namespace

Commands ZR_ViewCommands() {
  using Settings = ViewSettings;
  static constexpr auto snapsToObjects = [](const CommandState& state) {
    return NeedsPage(state) && ZR_Settings<ViewSettings>().snap_obj;
  };
  static constexpr Command rows[] = {
      ToolGoesOn(
          {"mZmi"_code, [](Workspace& workspace, long) { ZoomTo(workspace, GetZoom(workspace) + 0.1); }, NeedsPage}),
      ToolGoesOn({"mZmo"_code,
                  [](Workspace& workspace, long) { ZoomTo(workspace, std::max(GetZoom(workspace) - 0.1, 0.1)); },
                  NeedsPage}),
      ToolGoesOn({"mZmf"_code, [](Workspace& workspace, long) { workspace.GetMatView().FitMat(); }, NeedsPage}),
      ToolGoesOn({"mZma"_code, [](Workspace& workspace, long) { ZoomTo(workspace, 1); }, NeedsPage}),
      ToolGoesOn({"mZms"_code, ZoomToSelection, NeedsPage}),
      SwitchRow<&Settings::outlines_only>("mDou"_code, NeedsPage),
      SwitchRow<&Settings::show_rulers>("mSrl"_code, NeedsPage),
      SwitchRow<&Settings::show_grid>("mGrd"_code, NeedsPage),
      SwitchRow<&Settings::show_mat_cake_circles>("mScc"_code, NeedsPage),
      SwitchRow<&Settings::show_toolbar>("mVSt"_code),
      SwitchRow<&Settings::show_statusbar>("mVSs"_code),

      {"mVGs"_code, ShowGuides, NeedsPage, AreGuidesShown, true},
      {"mVGh"_code, ShowGuides, NeedsPage, AreGuidesShown, false},
      {.code = "mVGl"_code, .run = LockGuides, .enabled = NeedsPage, .arg = true},
      {.code = "mVGu"_code, .run = LockGuides, .enabled = NeedsPage, .arg = false},
      {"mVGx"_code, ClearGuides, NeedsPage},

      SwitchRow<&Settings::snap_grid>("mVSg"_code, NeedsPage),
      SwitchRow<&Settings::snap_guide>("mVSd"_code, NeedsPage),
      SwitchRow<&Settings::snap_obj>("mVSb"_code, NeedsPage),
      SwitchRow<&Settings::snap_objc>("mVSc"_code, snapsToObjects),
      SwitchRow<&Settings::snap_objl>("mVSl"_code, snapsToObjects),
  };
  return rows;
}
