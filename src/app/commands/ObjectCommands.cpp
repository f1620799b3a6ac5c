// Groups, clipping, what is hidden and locked, and layers.
#include "app/commands/CommandTable.h"
#include "app/commands/Needs.h"

Commands ZR_ObjectCommands() {
  static constexpr auto canClip = [](const CommandState& state) { return state.canClip; };
  static constexpr Command rows[] = {
      {"mObg"_code, nullptr, NeedsSeveral},
      {"mObu"_code, nullptr, [](const CommandState& state) { return state.canUngroup; }},
      {"mObh"_code, nullptr, NeedsSelection},
      {"mObH"_code, nullptr, NeedsPage},
      {"mObs"_code, nullptr, NeedsPage},
      {"mObl"_code, nullptr, NeedsSelection},
      {"mObL"_code, nullptr, NeedsPage},
      {"mObk"_code, nullptr, NeedsPage},

      {"mCPm"_code, nullptr, canClip},
      {"mCMm"_code, nullptr, canClip},
      {"mCPr"_code, nullptr, [](const CommandState& state) { return state.clipMode == 1; }},
      {"mCMr"_code, nullptr, [](const CommandState& state) { return state.clipMode == 2; }},

      {"mLyf"_code, nullptr, NeedsPage},
      {"mLyc"_code, nullptr, NeedsSelection},
      {"mLyp"_code, nullptr, NeedsSelection},
      {"mLsw"_code, nullptr, NeedsPage},
      {"mLhd"_code, nullptr, NeedsPage},
      {"mLvt"_code, nullptr, NeedsPage},
      {"mLlk"_code, nullptr, NeedsPage},
      {"mLun"_code, nullptr, NeedsPage},
      {"mLlt"_code, nullptr, NeedsPage},
      {"mLxE"_code, nullptr, NeedsPage},
      {"mLyv"_code, nullptr, [](const CommandState& state) { return state.objects > 0 && state.pages > 1; }},
      {"mLmu"_code, Accept},
      {"mLmd"_code, Accept},
      {"mLyh"_code, Accept},
      {"mLyk"_code, Accept},
  };
  return rows;
}
