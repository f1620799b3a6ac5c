// The menus of the right mouse button on the mat. They are made of the menu bar's items.
#pragma once

#include "app/commands/MenuState.h"

class PopupMenu {
 public:
  explicit PopupMenu(std::vector<MenuRow> rows) : m_rows(std::move(rows)), m_state(m_menu, m_rows) {}
  // Opens the menu at the mouse. 0: nothing was chosen.
  Code Show(CZR_VyrnWorkspaceUI& workspace, const CommandState& state) {
    m_state.Refresh(workspace, state);
    return m_menu.TrackPopup();
  }

 private:
  std::vector<MenuRow> m_rows;
  CZR_Menu m_menu;
  MenuState m_state;
};

std::vector<MenuRow> ZR_MatMenuRows();
std::vector<MenuRow> ZR_ObjectMenuRows();
std::vector<MenuRow> ZR_PageMenuRows();  // for the bar with the pages' tabs
