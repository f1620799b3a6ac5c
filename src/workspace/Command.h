// A command is a row: menus, buttons and context menus read the same one. A folder with dialogs brings its own rows.
#pragma once

#include <span>
#include <vector>

#include "core/Code.h"
#include "core/text/String.h"
#include "document/objects/ObjectFlags.h"

class CZR_Menu;
class CZR_VyrnWorkspaceUI;

// What the current document has and allows, for greying commands. It is counted once after each change.
struct CommandState {
  int documents = 0, pages = 0;
  int objects = 0;             // selected ones; a folder counts by what it holds
  int items = 0;               // selected ones; a folder counts as one
  int texts = 0, effects = 0;  // selected themselves: what lies in a folder or group does not count
  bool severalPaths = false, canUngroup = false, canClip = false;
  ClipMode clipMode = ClipMode::None;                                          // of the first selected object
  bool canUndo = false, canRedo = false, canPaste = false, hasCopies = false;  // hasCopies: objects were copied
};

struct Command {
  Code code;  // four characters; of a list, the code of its first entry
  void (*run)(CZR_VyrnWorkspaceUI& workspace, long arg) = nullptr;      // null: always greyed
  bool (*enabled)(const CommandState& state) = nullptr;                 // null: always
  bool (*checked)(CZR_VyrnWorkspaceUI& workspace, long arg) = nullptr;  // null: never
  long arg = 0;  // given to `run`; in a list, the entry's place is added
  // What menus call it; null: as the menu bar has it.
  CZR_String (*title)(CZR_VyrnWorkspaceUI& workspace, long arg) = nullptr;
  // The entries of a list, as they are now: this code and the next ones stand for them.
  std::vector<CZR_String> (*entries)(CZR_VyrnWorkspaceUI& workspace) = nullptr;
  void (*prepareMenu)(CZR_Menu& menu) = nullptr;  // of a menu that has only this list: called before it first opens
  bool isSwitch = false;    // checked on or off by itself; of the others that can be checked, one of several is
  bool toolGoesOn = false;  // what the tool has begun is not ended: a text is still being typed after zooming
  // Whether the program knows the web address that the command needs: without one, no menu and no bar shows it.
  bool (*hasAddress)() = nullptr;
};
using Commands = std::span<const Command>;

constexpr Command ToolGoesOn(Command row) {
  row.toolGoesOn = true;
  return row;
}
