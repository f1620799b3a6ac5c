/*
 * Shows library folders as tree items and maps each item's id to its folder in m_entries. Fill
 * reads the subfolders of one item once, and OnExpand calls it for the children of the opened
 * item, so the tree is read one level ahead of what is visible. SelectEntry fills levels itself on
 * its way down.
 */
#include "library/dialogs/VyrnControlMyLibraryTree.h"

#include "workspace/VyrnWorkspaceUI.h"

using Tree = CZR_VyrnControlMyLibraryTree;

static ZR_TVITEM ItemOf(const CZR_VyrnFileEntry& folder) {
  CZR_String text = folder.GetTitle();
  if (!folder.files.empty()) text += ZR_FormatText(" (%d)", folder.files.size());
  return {text, "layer_folder.svg"};
}

long Tree::InsertEntry(const EntryPtr& folder, long parent) {
  const long id = InsertItem(ItemOf(*folder), parent);
  m_entries[id] = folder;
  return id;
}

void Tree::Fill(long id) {
  // The id is noted before reading, so opening an item again adds no second set of subfolders.
  if (!m_filled.insert(id).second) return;
  for (const EntryPtr& folder : CZR_VyrnMyLibraryManager::ListSubfolders(*m_entries.at(id))) InsertEntry(folder, id);
}

void Tree::OnExpand(long id) {
  for (const long child : GetChildren(id)) Fill(child);
}

std::string_view Tree::GetDropType() const { return kLibraryDragType; }

void Tree::SetRoots(const Entries& roots) {
  DeleteAllItems();
  m_entries.clear();
  m_filled.clear();
  for (const EntryPtr& root : roots) Fill(InsertEntry(root, 0));
}

EntryPtr Tree::GetSelectedEntry() const {
  const auto found = m_entries.find(GetSelectedItem());
  return found == m_entries.end() ? nullptr : found->second;
}

bool Tree::SelectEntry(const CZR_Path& path, FolderKind kind) {
  const auto leadsThere = [&](long id) {
    const CZR_VyrnFileEntry& folder = *m_entries.at(id);
    if (folder.path.IsEmpty()) return path.IsEmpty() && folder.folderKind == kind;
    // The added slashes make whole names match: "/a/bc" is not inside "/a/b", but "/a/b" leads to
    // itself.
    return (path.GetPath() + "/").starts_with(folder.path.GetPath() + "/");
  };
  // From the top level down, each time into the folder with the longest path that leads there.
  long found = 0;
  while (true) {
    long next = 0;
    for (const long child : GetChildren(found)) {
      const auto length = [this](long id) { return m_entries.at(id)->path.GetPath().size(); };
      if (leadsThere(child) && (!next || length(child) > length(next))) next = child;
    }
    if (!next) break;
    found = next;
    // Must precede the next round, which looks only at children already in the tree.
    Fill(found);
  }
  if (found) SelectItem(found);
  return found;
}

// Needs a selected item. Its old bundles are replaced, while its other subfolders stay.
void Tree::ShowLoaded(const Entries& bundles) {
  const long id = GetSelectedItem();
  SetItem(id, ItemOf(*m_entries.at(id)));
  for (const long child : GetChildren(id)) {
    if (m_entries.at(child)->folderKind == FolderKind::Bundle) {
      DeleteItem(child);
      m_entries.erase(child);
    }
  }
  for (const EntryPtr& bundle : bundles) InsertEntry(bundle, id);
  if (!bundles.empty()) ExpandItem(id);
}

void Tree::CountFavorites(CZR_VyrnMyLibraryManager& manager) {
  for (const auto& [id, folder] : m_entries) {
    if (folder->folderKind != FolderKind::Favorites) continue;
    manager.LoadFolder(*folder);
    SetItem(id, ItemOf(*folder));
  }
}
