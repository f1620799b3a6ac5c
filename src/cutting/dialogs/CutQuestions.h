// Questions on the way to a cut.
#pragma once

#include "cutting/dialogs/CutDoubts.h"
#include "cutting/jobs/CutGroups.h"
#include "ui/windows/VyrnProgressDialog.h"

class CZR_VyrnPage;
struct CutSession;

// Asks the questions of CutDoubts.h, and `more` that only the caller can find. The plan keeps the answers, so that none
// is asked twice. False: the user does not go on.
bool ZR_AgreesToJobs(CutSession& session, bool isPrinted = false, std::vector<Doubt> more = {});

void ZR_TakeChoices(CutSession& session);  // updates the jobs after a choice in the plan has changed

// Each switches one choice of the plan to its other value, and updates the jobs.
void ZR_SwitchFolds(CutSession& session);         // folds: cut in dashes, or through
void ZR_SwitchHoles(CutSession& session);         // holes in printed pieces: cut, or only printed
void ZR_SwitchPrintedFolds(CutSession& session);  // folds on a print: cut in dashes, or only printed
void ZR_SwitchPrintedLines(CutSession& session);  // other lines on a print: cut, or only printed
void ZR_SwitchParts(CutSession& session);         // shapes that touch: one piece, or several
void ZR_SwitchStripes(CutSession& session);       // thick lines: cut along their middle, or as they look
void ZR_SwitchInside(CutSession& session);        // what lies inside of drawings: cut, or only their outside
void ZR_SwitchFeedSide(CutSession& session);      // the mat: fed as it lies, or by its other side
void ZR_SwitchColorJobs(CutSession& session);     // colours: one job for all, or one for each

bool ZR_HasOnlyPictures(const CZR_VyrnPage& page);   // they have no lines to cut until they are traced
TextId ZR_SayWhyNothing(const CutSession& session);  // why the session has no jobs
void ZR_TellOfNothingToCut(const CutSession& session);
// Pictures get lines along their edges, which are cut and not printed. False: the user wants none.
bool ZR_OfferEdgesOfPictures(CZR_VyrnPage& page);

// These two and the window below are in stock: no cutter asks for them yet. They are for one whose mat has an origin of
// its own, or that tells of itself.
Code ZR_WarnMatOriginNotSet();  // "bCal" (calibrate), "bCon" (go on) or Answer::kCancel
Code ZR_AskToRepeatCut();       // "bRep" (repeat) or Answer::kOk

// A job's window that also tells of the machine, and lets the user begin the cut.
class CZR_VyrnProgressCricutDialog : public CZR_VyrnProgressDialog {
 public:
  struct Machine {
    CZR_String mat{}, cartridge{}, firmware{};  // what is empty is not known
    bool canCut = false, canRefresh = false;
  };

  explicit CZR_VyrnProgressCricutDialog(std::string_view title);
  void ShowMachine(const Machine& machine);  // from any thread

  TZR_Event<CZR_VyrnProgressCricutDialog&> m_OnRefresh, m_OnCut;  // m_OnRefresh is called also when the window opens

  bool OnCommand(Code command) override;

 private:
  void InitControls() override;
  void SetupControls() override { m_OnRefresh.Fire(*this); }
  void UpdateControlsFromData() override;

  std::mutex m_machineMutex;
  Machine m_machine;
  std::array<CZR_ControlStaticText, 3> m_values, m_labels;
  CZR_ControlButton m_refresh, m_cut;
};
