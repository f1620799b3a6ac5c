// What the menu bar has, in one table.
#pragma once

#include <span>

#include "core/Code.h"

struct MenuRow {
  int depth = 0;  // 0: a menu of the bar. A row with deeper ones below it is a menu, too
  const char* text =
      nullptr;  // null: as its command says; without a command, a line. A list shows it while it is empty
  Code code = 0;
  const char* shortcut = "";  // several: "Ctrl+D; Del"
  const char* icon = "";      // in res/icons/
};

std::span<const MenuRow> ZR_MenuRows();
