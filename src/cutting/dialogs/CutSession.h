// What the dialogs of one cut share, and the table of those dialogs.
#pragma once

#include <map>

#include "core/Code.h"
#include "cutting/devices/Devices.h"
#include "cutting/dialogs/CutEdit.h"
#include "print/PrintedMarks.h"

class CZR_VyrnWorkspaceUI;

// How the dialogs of a cut end, beside OK and Cancel: each is the code of the button that closes them.
namespace CutAnswer {
inline constexpr Code kSave = "bSav"_code, kLaserPass = "bLzr"_code, kPrintAndCut = "bPct"_code, kTestCut = "bTct"_code,
                      kReplaceTool = "bTlr"_code, kCalibrate = "bCal"_code, kSetOrigin = "bOrg"_code,
                      kNextSheet = "bNxt"_code, kOtherCutter = "mCtr"_code;
// The answers to the prompt before one of several jobs. Any other code skips the job, too.
inline constexpr Code kCutJob = "bCut"_code, kSkipJob = "bSkp"_code, kStop = "bStp"_code;
}  // namespace CutAnswer

struct CutSession {
  CZR_VyrnWorkspaceUI& workspace;
  CZR_VyrnDocument& document;  // it has a current page
  CZR_VyrnCutter& cutter;
  CZR_VyrnCutJobList jobs{};  // the groups are prepared; a dialog that ends with a cut has built the jobs
  std::size_t job = 0;        // the index of the next job
  bool isFollowing = false;   // the cutter may still be busy with the job before
  CutEdit edit{document, cutter, jobs.plan};
  // The main window's command for the cutter that the user has chosen instead, which ends the cut's window; 0: none.
  Code otherCutter = 0;
  std::function<void()> showJobs{};  // set while the cut's window is open: shows jobs that have changed

  // The printed sheet in the cutter. If it has no copy of its page, the page is cut as it is now. Null: nothing was
  // printed, and the marks are those that the page would get now.
  SheetPtr sheet = ZR_GetLastPrint(document);
  std::optional<PrintedMarks> printed{};  // while a printed sheet is cut
  // Print and cut: the marks are built before the dialog opens. If the dialog measures them, it sets the correction.
  std::optional<BuiltMarks> marks{};
  RegMarkCorrection correction{};
  std::optional<Corners> measured{};
  bool wasShownByLaser = false;
  bool savesMarks = false;  // a plot file tells the cutter to look for the marks

  // Does work on the jobs, with a progress window if it takes long. False: the user has cancelled it.
  bool Work(const std::function<void()>& work) const;
  // Builds the jobs, and turns the mat if they fit only so. Without options: a job for each tool. False: the user has
  // cancelled. There may be no jobs in any case.
  bool BuildJobs(const JobOptions& options = {});
  // `work` says whether it has changed the groups. True: it has, or was cancelled, which leaves no groups.
  bool Regroup(const std::function<bool()>& work) const;

  PrintedMarks& TakePrintedMarks();
  void SetSheet(const SheetPtr& print);  // see CZR_VyrnCutJobList::SetPrinted
  // Builds the marks, and has the jobs cut what the printed sheet shows. False: no marks can be built.
  bool TakeSheet();
  CZR_VyrnDevice* GetDevice();  // for the model that the cutter has now; null: it cannot be driven

  std::unique_ptr<CZR_VyrnDevice> device{};
  std::size_t deviceModel = 0;
};

// The dialogs of a cut, which other folders add when the program starts. Each runs modally, and gives an Answer or a
// CutAnswer.
std::map<CutDialog, std::function<Code(CutSession&)>>& ZR_CutDialogs();
bool ZR_CanPrintAndCut(const CZR_VyrnCutter& cutter);  // it can cut along printed marks
// The cutter's model uses the dialog, and ZR_CutDialogs has it.
bool ZR_HasCutDialog(const CZR_VyrnCutter& cutter, CutDialog dialog);
