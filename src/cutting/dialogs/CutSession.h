// One request to cut, as its dialogs see it, and which dialogs a cutter has.
#pragma once

#include <map>

#include "core/Code.h"
#include "cutting/devices/Devices.h"

class CZR_VyrnWorkspaceUI;

struct CutSession {
  CZR_VyrnWorkspaceUI& workspace;
  CZR_VyrnDocument& document;  // it has a current page
  CZR_VyrnCutter& cutter;
  CZR_VyrnCutJobList jobs{};  // its groups are prepared; a dialog that ends with a cut has built the jobs
  std::size_t job = 0;        // that comes next

  // Print and cut: the marks are built before its dialog opens, which leaves the correction where it has measured them.
  std::optional<BuiltMarks> marks{};
  RegMarkCorrection correction{};
  std::optional<Corners> measured{};
  bool wasShownByLaser = false;
  bool savesMarks = false;  // a plot file has the cutter look for them

  CZR_VyrnDevice* GetDevice();  // for the model that the cutter has now; null: it cannot be driven

  std::unique_ptr<CZR_VyrnDevice> device{};
  std::size_t deviceModel = 0;
};

// With the codes that they end with; any other one cancels.
enum class CutDialog {
  Cut,      // "ok  ", "bSav" (with the jobs' save path), "bLzr", "bPct", "bSet", "bTct", "bTlr", "bCal", "bOrg"
  NextJob,  // between jobs: "bCut", "bStp"; any other one passes the job over
  Settings,
  TestCut,
  SetOrigin,
  ReplaceTool,
  PrintCut,       // "ok  " or "bNxt", "bCal"
  PrintCutMarks,  // likewise, for cutters that find the marks
  CalibrateEdit,
  Engrave,  // in place of Cut: "ok  ", "bSav"
};

// Whoever has a dialog puts it in at the start. Each runs modally.
std::map<CutDialog, std::function<Code(CutSession&)>>& ZR_CutDialogs();
bool ZR_HasCutDialog(int family, CutDialog dialog);  // the family has it, and it was put in
