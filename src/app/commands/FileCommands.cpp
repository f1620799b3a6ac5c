// Documents, files in and out, printing, and the end of the program.
#include "app/VyrnWorkspaceDialog.h"
#include "app/commands/CommandTable.h"
#include "app/commands/Needs.h"

Commands ZR_FileCommands() {
  using Workspace = CZR_VyrnWorkspaceUI;
  static constexpr Command rows[] = {
      {"new "_code, [](Workspace& workspace, long) { ZR_MainWindow(workspace).NewDocument(); }},
      {"open"_code},
      {"clos"_code, [](Workspace& workspace, long) { ZR_MainWindow(workspace).CloseDocument(); }, NeedsDocument},
      {"clsa"_code, [](Workspace& workspace, long) { ZR_MainWindow(workspace).CloseAllDocuments(); }, NeedsDocument},
      {"save"_code, nullptr, NeedsDocument},
      {"svas"_code, nullptr, NeedsDocument},
      {"rvrt"_code, nullptr, NeedsDocument},
      {.code = 5000, .entries = [](Workspace&) { return std::vector<CZR_String>(); }},
      {"mImp"_code, nullptr, NeedsPage},
      {"mImg"_code, nullptr, NeedsPage},
      {"mExp"_code, nullptr, NeedsPage},
      {"mTbm"_code, nullptr, NeedsPage},
      {"mS2C"_code, nullptr, NeedsPage},
      {"mFCM"_code},
      {"mSnc"_code},
      {"mShr"_code, nullptr, NeedsDocument},
      {"mWNt"_code, nullptr, NeedsDocument},
      {"m2s2"_code, nullptr, NeedsPage},
      {"page"_code, nullptr, NeedsPage},
      {"prnt"_code, nullptr, NeedsPage},
      {"mPrO"_code, Switch<&AppSettingsValues::print_outlines_only>, nullptr,
       IsOn<&AppSettingsValues::print_outlines_only>},
      {"quit"_code, [](Workspace& workspace, long) { ZR_MainWindow(workspace).OnClose(); }},
  };
  return rows;
}
