// Commands that change what is on the current page: the user undoes each as one.
#pragma once

#include <type_traits>

#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/undo/EditScope.h"
#include "workspace/LargeWork.h"
#include "workspace/VyrnWorkspaceUI.h"

// In these, `kChange` is the function that does the command's work: it takes the page and, if it wants that, the row's
// `arg`.
template <auto kChange>
void ChangePage(CZR_VyrnPage& page, [[maybe_unused]] long arg) {
  if constexpr (std::is_invocable_v<decltype(kChange), CZR_VyrnPage&, long>) {
    kChange(page, arg);
  } else {
    kChange(page);
  }
}

template <TextId kName, auto kChange>  // kName: what Undo calls it
void EditPage(CZR_VyrnWorkspaceUI& workspace, long arg) {
  ZR_RunEdit(*workspace.GetDocument(), CZR_String(kName), [&workspace, arg] {
    ChangePage<kChange>(*workspace.GetCurrentPage(), arg);
    return true;
  });
}

// After an edit has replaced some of the selected objects: selects the new ones, and those that are left.
inline void ZR_SelectWithThoseLeft(CZR_VyrnSelection& selection, std::span<CZR_VyrnObject* const> made) {
  std::vector<CZR_VyrnObject*> all(selection.GetObjects().begin(), selection.GetObjects().end());
  all.insert(all.end(), made.begin(), made.end());
  selection.Clear();
  selection.Add(all);
}

// For changes that are no step of the history: they stay when edits are undone.
template <auto kChange>
void SetOnPage(CZR_VyrnWorkspaceUI& workspace, long arg) {
  ChangePage<kChange>(*workspace.GetCurrentPage(), arg);
  ZR_MarkChanged(*workspace.GetDocument());
  workspace.GetDocument()->Changed(Change::Objects | Change::Selection);
}
