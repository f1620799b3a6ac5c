/*
 * Ties the menu codes of the layers list to actions on the current page, through a table whose
 * rows hold a code, a function, a condition and sometimes an argument. Changes that carry a title
 * of their own go through EditPage, visibility and locks through SetOnPage, and the two dialogs
 * are opened directly. Functions that may hide or lock objects also give up the selection.
 */
#include "panels/layers/Commands.h"

#include "document/objects/ObjectStyle.h"
#include "document/objects/VyrnObjectGroupFolder.h"
#include "document/verbs/Grouping.h"
#include "panels/dialogs/VyrnLayerPropertiesDialog.h"
#include "panels/dialogs/VyrnSendLayerDialog.h"
#include "workspace/Edits.h"
#include "workspace/Needs.h"

namespace Text {
constexpr TextId kDeleteEmptyFolders{14011}, kNewFolder{4066};
}

namespace {

void NewFolder(CZR_VyrnPage& page) {
  auto folder = std::make_unique<CZR_VyrnObjectGroupFolder>();
  folder->SetName("<Folder>");
  page.AddObject(std::move(folder), AddFlags::ToSelectedFolder);
}

void RemoveEmptyFolders(CZR_VyrnPage& page) { page.DeleteObjects(page.FindEmptyContainers(EmptyContainers::Folders)); }

void SetAllVisible(CZR_VyrnPage& page, long visible) {
  ZR_SetAllVisible(page, visible);
  // Showing all leaves the selection alone; after hiding all, it would consist of objects that
  // nobody can see.
  if (!visible) page.GetSelection().Clear();
}

void SetAllLocked(CZR_VyrnPage& page, long locked) {
  ZR_SetAllLocked(page, locked);
  if (locked) page.GetSelection().Clear();
}

// The toggle is a template argument, so each instance is a function of the page alone. It is
// called once, with the root. The selection goes first, since any of its objects may end up hidden
// or locked.
template <void (*kToggle)(CZR_VyrnObject& object)>
void ToggleAll(CZR_VyrnPage& page) {
  page.GetSelection().Clear();
  kToggle(page.GetRoot());
}

void ShowProperties(CZR_VyrnWorkspaceUI& workspace, long) {
  const auto selected = workspace.GetCurrentPage()->GetSelection().GetObjects();
  CZR_VyrnLayerPropertiesDialog::Run(*workspace.GetDocument(), {selected.begin(), selected.end()});
}

}  // namespace

// Sending to a page needs a selected object and a second page, because the dialog lists only pages
// other than the current one.
Commands ZR_LayerCommands() {
  // The last value of a row, its `arg`, says whether all objects are shown, or locked.
  static constexpr Command rows[] = {
      {"mLyf"_code, EditPage<Text::kNewFolder, NewFolder>, NeedsPage},
      {"mLxE"_code, EditPage<Text::kDeleteEmptyFolders, RemoveEmptyFolders>, NeedsPage},
      {"mLsw"_code, SetOnPage<SetAllVisible>, NeedsPage, nullptr, true},
      {"mLhd"_code, SetOnPage<SetAllVisible>, NeedsPage, nullptr, false},
      {"mLvt"_code, SetOnPage<ToggleAll<ZR_ToggleVisible>>, NeedsPage},
      {"mLlk"_code, SetOnPage<SetAllLocked>, NeedsPage, nullptr, true},
      {"mLun"_code, SetOnPage<SetAllLocked>, NeedsPage, nullptr, false},
      {"mLlt"_code, SetOnPage<ToggleAll<ZR_ToggleLocked>>, NeedsPage},
      {"mLyp"_code, ShowProperties, NeedsAnything},
      {"mLyv"_code,
       [](CZR_VyrnWorkspaceUI& workspace, long) { CZR_VyrnSendLayerDialog::Run(*workspace.GetCurrentPage()); },
       [](const CommandState& state) { return state.objects > 0 && state.pages > 1; }},
  };
  return rows;
}
