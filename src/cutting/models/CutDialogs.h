// The dialogs that a cut may lead through.
#pragma once

#include "core/Flags.h"

// With the codes that they end with; any other one cancels.
enum class CutDialog : unsigned {
  Cut = 0x1,      // "ok  ", "bSav" (with the jobs' save path), "bLzr", "bPct", "bSet", "bTct", "bTlr", "bCal", "bOrg"
  NextJob = 0x2,  // between jobs: "bCut", "bStp"; any other one passes the job over
  Settings = 0x4,
  TestCut = 0x8,  // else its device has a test, which asks for nothing
  SetOrigin = 0x10,
  ReplaceTool = 0x20,
  PrintCut = 0x40,       // "ok  " or "bNxt", "bCal"
  PrintCutMarks = 0x80,  // with the same codes, for cutters that find the marks
  CalibrateEdit = 0x100,
  Engrave = 0x200,  // in place of Cut: "ok  ", "bSav"
  Usual = Cut | NextJob | Settings | SetOrigin | PrintCut | PrintCutMarks | CalibrateEdit,
};
