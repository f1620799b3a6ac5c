// Makes the menu bar from its table, and keeps it as the commands say: greyed, checked, titled, with its lists.
#pragma once

#include <vector>

#include "app/MenuBar.h"
#include "ui/Menu.h"
#include "workspace/Command.h"

class MenuState {
 public:
  MenuState(CZR_Menu& bar, std::span<const MenuRow> rows);
  MenuState(const MenuState&) = delete;  // the menus call it
  MenuState& operator=(const MenuState&) = delete;

  void Refresh(CZR_VyrnWorkspaceUI& workspace, const CommandState& state);

 private:
  struct Item {
    const MenuRow* row;
    const Command* command;
    CZR_Menu* menu;                     // the one that the item is in
    Code next = 0;                      // the item below it in that menu, for lists
    std::vector<CZR_String> entries{};  // as they are shown
    CZR_String title{};
    bool enabled = true, isPrepared = false;
    bool hasOwnMenu = false;  // a list that is filled when that opens: there may be hundreds of fonts
  };
  void FillOnOpening(std::size_t index);
  void RefreshList(Item& item, CZR_VyrnWorkspaceUI& workspace, bool enabled);
  void RefreshItem(Item& item, CZR_VyrnWorkspaceUI& workspace, bool enabled);

  std::vector<Item> m_items;
  CZR_VyrnWorkspaceUI* m_workspace = nullptr;  // and its state at the last refresh
  CommandState m_state{};
};
