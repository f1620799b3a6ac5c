// A command is a row: menus, buttons and context menus read the same one. A folder with dialogs brings its own rows.
#pragma once

#include <span>

#include "core/Code.h"

class CZR_VyrnWorkspaceUI;

// Of the current document; counted once after each change.
struct CommandState {
  int documents = 0, pages = 0;
  int objects = 0, texts = 0, groups = 0, paths = 0, effects = 0;  // selected
  bool canUndo = false, canRedo = false, canPaste = false;
};

struct Command {
  Code code;                                                            // four characters, or the first of a range
  void (*run)(CZR_VyrnWorkspaceUI& workspace, long arg) = nullptr;      // null: always greyed
  bool (*enabled)(const CommandState& state) = nullptr;                 // null: always
  bool (*checked)(CZR_VyrnWorkspaceUI& workspace, long arg) = nullptr;  // null: never
  long arg = 0;                                                         // a range adds the distance from its first
  int count = 1;
};
using Commands = std::span<const Command>;
