// Questions on the way to a cut.
#pragma once

#include "cutting/dialogs/CutDoubts.h"
#include "cutting/jobs/CutGroups.h"
#include "ui/windows/VyrnProgressDialog.h"

class CZR_VyrnPage;
struct CutSession;

// Asks what CutDoubts.h finds, and what only the caller knows, once for each drawing: the plan keeps the answers.
// False: the user does not go on.
bool ZR_AgreesToJobs(CutSession& session, bool isPrinted = false, std::vector<Doubt> more = {});

void ZR_TakeChoices(CutSession& session);  // a window's tick, say, has changed the plan: the jobs may be others now
void ZR_SwitchFolds(CutSession& session);  // from dashes to lines that are cut through, and back
void ZR_SwitchHoles(CutSession& session);  // in printed pieces: from cuts to print, and back
void ZR_SwitchPrintedFolds(CutSession& session);  // from print to lines that are cut in dashes, and back
void ZR_SwitchPrintedLines(CutSession& session);  // other lines on a print: from print to cuts, and back
void ZR_SwitchParts(CutSession& session);         // that touch, of a drawing: from one piece to several, and back
void ZR_SwitchStripes(CutSession& session);       // thick lines: from their middle to how they look, and back
void ZR_SwitchFeedSide(CutSession& session);      // the mat goes in by its other side, and back
void ZR_SwitchColorJobs(CutSession& session);     // from one job for all colours to one for each, and back

bool ZR_HasOnlyPictures(const CZR_VyrnPage& page);   // which are printed: whoever wants to cut them traces them first
TextId ZR_SayWhyNothing(const CutSession& session);  // why the session's jobs are empty
void ZR_TellOfNothingToCut(const CutSession& session);
// Pictures get lines along their edges, which are cut and not printed. False: the user wants none.
bool ZR_OfferEdgesOfPictures(CZR_VyrnPage& page);

// For cutters whose mat has an origin of its own, or that tell of themselves.
Code ZR_WarnMatOriginNotSet();  // "bCal", "bCon" (go on) or "not!"
Code ZR_AskToRepeatCut();       // "bRep" or "ok  "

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
