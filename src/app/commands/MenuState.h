// Makes the menu bar from its table, and keeps it as the commands say: greyed, checked, titled, with its lists.
#pragma once

#include <vector>

#include "app/MenuBar.h"
#include "ui/Menu.h"
#include "workspace/Command.h"

class MenuState {
 public:
  MenuState(CZR_Menu& bar, std::span<const MenuRow> rows);

  void Refresh(CZR_VyrnWorkspaceUI& workspace, const CommandState& state);

 private:
  struct Item {
    const MenuRow* row;
    const Command* command;
    CZR_Menu* menu;                     // that it is in
    Code next = 0;                      // the item below it in that menu, for lists
    std::vector<CZR_String> entries{};  // as they are shown
    CZR_String title{};
    bool enabled = true;
  };
  void RefreshList(Item& item, CZR_VyrnWorkspaceUI& workspace, bool enabled);
  void RefreshItem(Item& item, CZR_VyrnWorkspaceUI& workspace, bool enabled);

  std::vector<Item> m_items;
};
