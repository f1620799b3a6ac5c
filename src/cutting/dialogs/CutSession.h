// One request to cut, as its dialogs see it, and who runs them.
#pragma once

#include <map>

#include "core/Code.h"
#include "cutting/devices/Devices.h"
#include "cutting/dialogs/CutEdit.h"
#include "print/PrintedMarks.h"

class CZR_VyrnWorkspaceUI;

// How the dialogs of a cut end: each is the code of the button that closes them.
enum class CutAnswer : Code {
  Ok = Answer::kOk,
  Save = "bSav"_code,
  LaserPass = "bLzr"_code,
  PrintAndCut = "bPct"_code,
  TestCut = "bTct"_code,
  ReplaceTool = "bTlr"_code,
  Calibrate = "bCal"_code,
  SetOrigin = "bOrg"_code,
  NextSheet = "bNxt"_code,
  // CutJob and Stop answer the prompt before one of several jobs; any other code passes the job over.
  CutJob = "bCut"_code,
  Stop = "bStp"_code,
};

struct CutSession {
  CZR_VyrnWorkspaceUI& workspace;
  CZR_VyrnDocument& document;  // it has a current page
  CZR_VyrnCutter& cutter;
  CZR_VyrnCutJobList jobs{};  // its groups are prepared; a dialog that ends with a cut has built the jobs
  std::size_t job = 0;        // the place of the next job
  bool isFollowing = false;   // one was sent before it, with which the cutter may still be busy
  CutEdit edit{document, cutter, jobs.plan};
  // The command that chooses another cutter, for whose sake the cut's window has ended.
  Code otherCutter = 0;
  std::function<void()> showJobs{};  // set by the open window: shows the jobs when they have become others

  // The printed sheet in the cutter. If it has no copy of its page, that is cut as it is now. Null: nothing was
  // printed, and the marks are those that the page would get now.
  SheetPtr sheet = ZR_GetLastPrint(document);
  std::optional<PrintedMarks> printed{};  // while a printed sheet is cut
  // Print and cut: the marks are built before its dialog opens, which leaves the correction where it has measured them.
  std::optional<BuiltMarks> marks{};
  RegMarkCorrection correction{};
  std::optional<Corners> measured{};
  bool wasShownByLaser = false;
  bool savesMarks = false;  // a plot file has the cutter look for them

  // Work on the jobs, behind the progress window where there is much on the page. False: the user has cancelled it.
  bool Work(const std::function<void()>& work) const;
  bool BuildJobs(const JobOptions& options = {});
  bool Regroup(const std::function<bool()>& work) const;  // true: the groups are others, or gone as nobody has waited

  PrintedMarks& TakePrintedMarks();
  void SetSheet(const SheetPtr& print);  // see CZR_VyrnCutJobList::SetPrinted
  bool TakeSheet();             // its marks, and what it has to be cut. False: there are none, and the others stay
  CZR_VyrnDevice* GetDevice();  // for the model that the cutter has now; null: it cannot be driven

  std::unique_ptr<CZR_VyrnDevice> device{};
  std::size_t deviceModel = 0;
};

// Dialogs of a cut are put in at the start, by the code that has them. Each runs modally.
std::map<CutDialog, std::function<Code(CutSession&)>>& ZR_CutDialogs();
bool ZR_CanPrintAndCut(const CZR_VyrnCutter& cutter);  // printed marks can lead a cut
// The cutter's model has the dialog, and ZR_CutDialogs has it, too.
bool ZR_HasCutDialog(const CZR_VyrnCutter& cutter, CutDialog dialog);
