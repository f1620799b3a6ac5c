// Runs a cut, from a command of the main window on: opens the cutter's dialogs in turn, then sends the jobs one after
// the other. It is no window itself.
#pragma once

#include "cutting/dialogs/CutSession.h"
#include "cutting/dialogs/MarksWarning.h"

enum class CutRoad { Cut, PrintAndCut, LaserPass, Settings, Calibrate };
enum class MatTask { Load, FeedOut, LoadOrFeedOut };

// What the user has chosen in the cut's window, and finds there again after a change to another cutter.
struct CutChoices {
  CutPlan plan{};
  bool onlySelected = false;
};

class CZR_VyrnCutUI {
 public:
  // The workspace has a current page.
  CZR_VyrnCutUI(CZR_VyrnWorkspaceUI& workspace, CZR_VyrnCutter& cutter);

  void Start(CutRoad road);  // returns when the cut is over. Without a cut dialog, the page is cut as it is
  Code GetOtherCutter() const { return m_session.otherCutter; }  // see CutSession
  CutChoices GetChoices();
  void Propose(CutChoices choices);  // before the start

 private:
  using Next = std::optional<CutDialog>;  // the dialog to open; none: the cut is over
  // Stopped: by the user. StartOver: the mat was missing, and is loaded now. NotReached: the cutter was not found, or a
  // file not written. Lost: any other error, after which the cutter may have got a part of the job.
  enum class Outcome { Sent, Stopped, StartOver, Lost, NotReached };
  // Sending: a job is about to be sent; if the power fails meanwhile, what is cut later must still fit. Unsent: the
  // user has stopped before the first job, but the choices count. Reached: the cutter has got a part of the job.
  enum class JobEvent { Sending, Unsent, Reached };

  // True: the jobs go into a file, and not to the cutter.
  bool Saves() const { return !m_session.jobs.savePath.IsEmpty(); }
  bool Has(CutDialog dialog) const { return ZR_HasCutDialog(m_session.cutter, dialog); }
  Next IfItHas(CutDialog dialog) const;  // else the user is told
  bool Prepare();
  void SaveCutter() const;
  Next StartCut(CutRoad road);
  Next StartPrintAndCut();
  bool ConfirmPrint();
  AboutMarks AskAboutMarks() const;
  void ShowMarks(bool areShown);
  Next StartCalibrate() const;
  Next AfterDialog(CutDialog dialog, Code answer);
  Next OnCutDialogClosed(Code answer);
  Next OnPrintCutDialogClosed(Code answer);

  Next Send(CutRoad road);
  Next FindNext(CutRoad road, Outcome outcome);
  Outcome SendJobs(CutRoad road);
  bool StopsBeforeJob(CutRoad road) const;
  bool KeepsSheet(CutRoad road) const;
  Code AskForJob();
  void Keep(JobEvent event, CutRoad road);
  void KeepColorTools();
  Outcome SendJob(CutRoad road);
  Outcome TellOfFailure() const;
  Outcome SendJobUntilEnough(CutRoad road);
  bool FollowsMarks() const;
  bool RunDeviceJob(CutRoad road);
  bool TellOfSentJob(CutRoad road) const;

  CutSession m_session;
  std::optional<CZR_VyrnCutterSettings> m_confirmed;  // in the cut's window: a prompt may change them for its job alone
  CutRoad m_road = CutRoad::Cut;                      // the road that the dialogs come back to
  bool m_hasSent = false;                             // at least one of the jobs
  bool m_isPrintConfirmed = false;                    // the user was asked about the print
  bool m_isLeft = false;                              // the user has gone back to the design, as its marks do not fit
  std::optional<bool> m_showedMarks{};                // before they were shown for print and cut
  // The last job has left its sheet in the cutter, as other jobs share it.
  bool m_isSheetInPlace = false;
  bool m_hasSeenEnd = false;  // the last job's window has told that all is sent
  // The sheet that is under way, on printers that cut what they print.
  long m_sheet = 1;
};

// With the user's current cutter; without one, the user is asked to add one.
void ZR_StartCut(CZR_VyrnWorkspaceUI& workspace, CutRoad road);
void ZR_MoveMat(CZR_VyrnWorkspaceUI& workspace, MatTask task);  // with the same cutter
