#include "app/commands/CommandTable.h"

#include <map>

#include "cutting/dialogs/CutTools.h"
#include "effects/dialogs/EffectRows.h"
#include "formats/dialogs/CraftDialogs.h"
#include "generators/dialogs/GeneratorCommands.h"
#include "library/dialogs/LibraryWindow.h"
#include "online/dialogs/Store.h"
#include "panels/layers/Commands.h"
#include "pathops/dialogs/PathDialogCommands.h"
#include "printcut/dialogs/PrintCutCommands.h"
#include "raster/dialogs/ImageCommands.h"
#include "text/dialogs/TextCommands.h"
#include "tools/dialogs/ToolDialogCommands.h"
#include "trace/dialogs/TraceCommands.h"
#include "workspace/Needs.h"

// Codes that have always been taken, though no menu and no button sends them: no new command may get one.
static Commands TakenCodes() {
  static constexpr Command rows[] = {
      {"mCon"_code, DoNothing}, {"mIsp"_code, DoNothing}, {"mLct"_code, DoNothing}, {"mLmd"_code, DoNothing},
      {"mLmu"_code, DoNothing}, {"mLyh"_code, DoNothing}, {"mLyk"_code, DoNothing}, {"mNsh"_code, DoNothing},
      {"mOBg"_code, DoNothing}, {"mOBw"_code, DoNothing}, {"mOxx"_code, DoNothing}, {"mPbC"_code, DoNothing},
      {"mPra"_code, DoNothing}, {"mUpd"_code, DoNothing}, {"mWpl"_code, DoNothing}, {"mlD1"_code, DoNothing},
  };
  return rows;
}

std::span<const Commands> ZR_AllCommands() {
  static const Commands all[] = {
      // The empty comments keep one name a line.
      ZR_FileCommands(),          //
      ZR_EditCommands(),          //
      ZR_ArrangeCommands(),       //
      ZR_ToolDialogCommands(),    //
      ZR_ObjectCommands(),        //
      ZR_EffectCommands(),        //
      ZR_ShapeEffectCommands(),   //
      ZR_GeneratorCommands(),     //
      ZR_ImageCommands(),         //
      ZR_PathCommands(),          //
      ZR_PathDialogCommands(),    //
      ZR_TraceCommands(),         //
      ZR_CraftCommands(),         //
      ZR_TextCommands(),          //
      ZR_LayerCommands(),         //
      ZR_ViewCommands(),          //
      ZR_PageCommands(),          //
      ZR_MatSizeCommands(),       //
      ZR_MaterialSizeCommands(),  //
      ZR_CutToolCommands(),       //
      ZR_CutterCommands(),        //
      ZR_LibraryCommands(),       //
      ZR_StoreCommands(),         //
      ZR_PrintCutCommands(),      //
      ZR_WindowCommands(),        //
      TakenCodes(),               //
  };
  return all;
}

const Command* ZR_FindCommand(Code code) {
  static const std::map<Code, const Command*> byCode = [] {
    std::map<Code, const Command*> rows;
    for (const Commands& theme : ZR_AllCommands()) {
      for (const Command& row : theme) rows.emplace(row.code, &row);
    }
    return rows;
  }();
  const auto next = byCode.upper_bound(code);
  if (next == byCode.begin()) return nullptr;
  const Command* const row = std::prev(next)->second;
  return row->code == code || row->entries ? row : nullptr;
}

bool ZR_IsEnabled(const Command& command, const CommandState& state) {
  return command.run && (!command.enabled || command.enabled(state));
}

bool ZR_RunCommand(CZR_VyrnWorkspaceUI& workspace, const CommandState& state, Code code) {
  const Command* const row = ZR_FindCommand(code);
  if (!row || !row->run) return false;
  const Code place = code - row->code;
  if (row->entries && place >= row->entries(workspace).size()) return false;
  if (ZR_IsEnabled(*row, state)) row->run(workspace, row->arg + long(place));
  return true;
}
