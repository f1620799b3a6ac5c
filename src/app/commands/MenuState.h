// Makes the menu bar or a context menu from its table, and keeps it as the commands say: greyed, checked, titled, with
// its lists.
#pragma once

#include <vector>

#include "app/MenuBar.h"
#include "ui/Menu.h"
#include "workspace/Command.h"

class MenuState {
 public:
  MenuState(CZR_Menu& bar, std::span<const MenuRow> rows);
  MenuState(const MenuState&) = delete;  // the menus call this very object
  MenuState& operator=(const MenuState&) = delete;

  void Refresh(CZR_VyrnWorkspaceUI& workspace, const CommandState& state);

 private:
  struct Item {
    const MenuRow* row;
    const Command* command;
    CZR_Menu* menu;                     // the menu that the item is in
    Code next = 0;                      // the item below it, before which a list's entries are inserted; 0: it is last
    std::vector<CZR_String> entries{};  // a list's entries as the menu shows them
    CZR_String title{};
    bool enabled = true;
    bool isPrepared = false;  // the command's prepareMenu was called
    bool hasOwnMenu = false;  // the list alone fills a menu, when that first opens: there may be hundreds of fonts
  };
  void FillOnOpening(std::size_t index);
  void RefreshList(Item& item, CZR_VyrnWorkspaceUI& workspace, bool enabled);
  void RefreshItem(Item& item, CZR_VyrnWorkspaceUI& workspace, bool enabled);

  std::vector<Item> m_items;
  CZR_VyrnWorkspaceUI* m_workspace = nullptr;  // null until the first refresh; for lists that fill themselves later
  CommandState m_state{};
};
