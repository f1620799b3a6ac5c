// Cutters, and what they are sent.
#include "app/commands/CommandTable.h"
#include "app/commands/Needs.h"

Commands ZR_CutterCommands() {
  static constexpr Command rows[] = {
      {.code = "mCut"_code, .enabled = NeedsPage, .title = TextOf<1341>},
      {"mPrv"_code, nullptr, NeedsPage},
      {"mP2c"_code, nullptr, NeedsPage},
      {"mClz"_code, nullptr, NeedsPage},
      {"mMTt"_code, nullptr, NeedsPage},
      {"mMTl"_code, nullptr, NeedsPage},
      {"mMTu"_code, nullptr, NeedsPage},
      {"mClb"_code, nullptr, NeedsPage},
      {"mClo"_code, nullptr, NeedsPage},
      {"mCtS"_code, nullptr, NeedsPage},
      {"mMgC"_code},
      {.code = 6600, .entries = [](CZR_VyrnWorkspaceUI&) { return std::vector<CZR_String>(); }},
      {"mISn"_code},
      {"mIPl"_code},
      {"mUsb"_code},
      {"mWif"_code},
      {"mCon"_code, Accept},
      {"mLct"_code, Accept},
      {"mPra"_code, Accept},
  };
  return rows;
}
