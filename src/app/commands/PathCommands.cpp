// Combining paths, and changing them and their nodes.
#include "app/commands/CommandTable.h"
#include "workspace/Needs.h"

Commands ZR_PathCommands() {
  static constexpr auto severalPaths = [](const CommandState& state) { return state.severalPaths; };
  static constexpr Command rows[] = {
      {"mNun"_code, nullptr, severalPaths},   {"mNin"_code, nullptr, NeedsTwo},
      {"mNex"_code, nullptr, NeedsTwo},       {"mNab"_code, nullptr, NeedsTwo},
      {"mNba"_code, nullptr, NeedsTwo},       {"mOmg"_code, nullptr, severalPaths},
      {"mObb"_code, nullptr, NeedsSelection},

      {"mNtx"_code, nullptr, NeedsSelection}, {"mO2P"_code, nullptr, NeedsSelection},
      {"mN2p"_code, nullptr, NeedsSelection}, {"mNof"_code, nullptr, NeedsSelection},
      {"mNsm"_code, nullptr, NeedsSelection}, {"mNjn"_code, nullptr, NeedsSelection},
      {"mNcl"_code, nullptr, NeedsSelection}, {"mNrv"_code, nullptr, NeedsSelection},
      {"mNsp"_code, nullptr, NeedsSelection}, {"mN2C"_code, nullptr, NeedsPage},
      {"mN2P"_code, nullptr, NeedsPage},      {"mN2S"_code, nullptr, NeedsPage},
      {"mN2E"_code, nullptr, NeedsPage},      {"mNdt"_code, nullptr, NeedsPage},
      {"mOxx"_code, nullptr, NeedsPage},
  };
  return rows;
}
