// One library as a tab: its folders on the left, the designs of one of them on the right, as a grid or a list.
#pragma once

#include "library/dialogs/GridTab.h"
#include "library/dialogs/VyrnControlMyLibraryTree.h"
#include "ui/controls/ControlEditBox.h"
#include "ui/controls/ControlListView.h"
#include "ui/controls/ControlSplitBar.h"

long ZR_GetFoldersWidth();  // wide enough for the names of the library's own folders

class BrowserTab : public GridTab {
 public:
  static constexpr std::string_view kLayout = "CZRNS_VyrnMyLibraryView_NSViewController";

  BrowserTab(Library library, std::function<void(const EntryPtr&)> activate);

  void Reload(const CZR_Path& show = {});  // `show`: the folder to open; empty: the current one
  void OnFileWritten(const CZR_Path& file);

  void FillMenu(CZR_Menu& menu) const override;
  bool OnCommand(Code command) override;

 private:
  void InitControls() override;
  void SetupControls() override;
  void OnEditEnd(CZR_Control&) override { Search(); }

  void OnFolderSelected();
  void Search();
  void ShowEntries(Entries entries);
  void ShowInView();
  CZR_ListViewRow MakeRow(const EntryPtr& entry, int row);
  CZR_Image MakeRowIcon(const CZR_VyrnFileEntry& entry, int row);
  void Refresh();  // shows the current state of the disk
  void Activate(std::size_t index);
  void ShowFolderMenu(const EntryPtr& folder);
  void RunFolderCommand(Code command, const EntryPtr& folder);
  void OnDrop(const CZR_VyrnFileEntry& folder, std::string_view dragged);
  void ShowEntryMenu(std::size_t index);

  CZR_VyrnMyLibraryManager& m_manager;
  const std::function<void(const EntryPtr&)> m_activate;
  EntryPtr m_folder;      // the folder that was chosen last
  CZR_String m_searched;  // the text that was searched for; empty: the folder is shown
  Entries m_shown;
  const std::shared_ptr<bool> m_isAlive = std::make_shared<bool>();  // expires with the tab, for the manager's events
  std::shared_ptr<bool> m_rowsLast;                                  // expires when the list gets other rows
  BackgroundTasks m_tasks;

  CZR_VyrnControlMyLibraryTree m_tree;
  CZR_ControlSplitBar m_splitBar;
  CZR_ControlButton m_addFolder, m_deleteFolder, m_addFiles;
  CZR_ControlSegmentedView m_mode;
  CZR_ControlEditBox m_search;
  CZR_ControlScrollView m_gridFrame;
  CZR_ControlListView m_list;
  CZR_ControlStaticText m_ifEmpty;  // shown in place of grid and list
};
