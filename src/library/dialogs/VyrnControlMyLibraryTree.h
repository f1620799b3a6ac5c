// The tree of a library's folders. The folders inside one are looked for when it becomes visible.
#pragma once

#include "library/VyrnMyLibraryManager.h"
#include "ui/controls/ControlTree.h"

class CZR_VyrnControlMyLibraryTree : public CZR_ControlTree {
 public:
  void SetRoots(const Entries& roots);
  EntryPtr GetSelectedEntry() const;  // null: none
  // Selects the folder with that path, or the nearest one above it. Favourites and recent downloads have no path: they
  // are selected by their kind.
  // False: no root contains it.
  bool SelectEntry(const CZR_Path& path, FolderKind kind = FolderKind::Plain);
  void ShowLoaded(const Entries& bundles);                 // the selected folder was read, and has these bundles
  void CountFavorites(CZR_VyrnMyLibraryManager& manager);  // shows their new number in the tree, after a change

  struct Drop {
    EntryPtr folder;
    std::string dragged;
  };
  TZR_Event<const EntryPtr&> m_OnContextMenu;
  TZR_Event<const Drop&> m_OnDrop;

 private:
  void OnExpand(long id) override;
  void OnContextMenu(long id) override { m_OnContextMenu.Fire(EntryPtr(m_entries.at(id))); }
  void OnDrop(long id, std::string_view data) override { m_OnDrop.Fire({m_entries.at(id), std::string(data)}); }
  std::string_view GetDropType() const override;
  long InsertEntry(const EntryPtr& folder, long parent);
  void Fill(long id);

  std::map<long, EntryPtr> m_entries;
  std::set<long> m_filled;
};
