// What the menu bar has, in one table.
#pragma once

#include <span>

#include "core/Code.h"

struct MenuRow {
  int depth = 0;  // 0: a menu of the bar. A row that is followed by deeper ones is a menu, too
  // Null: the title is the command's; without a command, the row is a line. An empty list shows this text in its place.
  const char* text = nullptr;
  Code code = 0;              // a list has a number: its entries have the next ones
  const char* shortcut = "";  // several: "Ctrl+D; Del"
  const char* icon = "";      // in res/icons/
};

std::span<const MenuRow> ZR_MenuRows();
