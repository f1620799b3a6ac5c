// A command is a row: menus, buttons and context menus read the same one. A folder with dialogs brings its own rows.
#pragma once

#include <span>
#include <vector>

#include "core/Code.h"
#include "core/text/String.h"
#include "document/objects/ObjectFlags.h"

class CZR_Menu;
class CZR_VyrnWorkspaceUI;

// Of the current document; counted once after each change.
struct CommandState {
  int documents = 0, pages = 0;
  int objects = 0, texts = 0, groups = 0, effects = 0;  // selected; folders by what they hold
  int items = 0;                                        // selected; a folder is one
  bool severalPaths = false, canUngroup = false, canClip = false;
  ClipMode clipMode = ClipMode::None;                                          // of the first one
  bool canUndo = false, canRedo = false, canPaste = false, hasCopies = false;  // hasCopies: objects were copied
};

struct Command {
  Code code;                                                            // four characters, or the first of a list
  void (*run)(CZR_VyrnWorkspaceUI& workspace, long arg) = nullptr;      // null: always greyed
  bool (*enabled)(const CommandState& state) = nullptr;                 // null: always
  bool (*checked)(CZR_VyrnWorkspaceUI& workspace, long arg) = nullptr;  // null: never
  long arg = 0;                                                         // in a list, the place is added
  // What menus call it; null: as the menu bar has it.
  CZR_String (*title)(CZR_VyrnWorkspaceUI& workspace, long arg) = nullptr;
  // The list that this code and the next ones stand for, as it is now.
  std::vector<CZR_String> (*entries)(CZR_VyrnWorkspaceUI& workspace) = nullptr;
  void (*prepareMenu)(CZR_Menu& menu) = nullptr;  // that holds nothing but this list; before it first opens
  bool isSwitch = false;                          // on or off by itself; all others that are checked are one of several
  bool leavesTool = false;  // what the tool has begun goes on: a text is still being typed after zooming
  // Of what the command talks to on the web: while there is none, neither menus nor bars show it. Null: needs none.
  bool (*hasAddress)() = nullptr;
};
using Commands = std::span<const Command>;

constexpr Command LeavingTool(Command row) {
  row.leavesTool = true;
  return row;
}
