// The one window that asks before a job: all doubts together.
#pragma once

#include "document/cut/Doubts.h"
#include "ui/Dialog.h"
#include "ui/controls/ControlButton.h"

class DoubtsDialog : public CZR_Dialog {
 public:
  static constexpr std::size_t kMost = 6;  // rows of its layout

  explicit DoubtsDialog(std::vector<Doubt> doubts);  // shows the first kMost of them
  Code Run(DoubtAnswers& answers);  // "ok  ", or the command that the user wants instead: nothing is answered then
  bool OnCommand(Code command) override;

 private:
  void InitControls() override;

  std::vector<Doubt> m_doubts;
  std::array<CZR_Control, kMost> m_texts;
  CZR_ControlButton m_mend;
};

// Shows all doubts with the answers that they have. True: all are answered. False: the user has cancelled, or wants the
// command that helps with one of them, which `mend` gets.
bool ZR_ReviewDoubts(std::vector<Doubt> doubts, DoubtAnswers& answers, const std::function<void(Code)>& mend = {});
// The same for the doubts that have no answer yet; when all have one, no window opens.
bool ZR_SettleDoubts(std::vector<Doubt> doubts, DoubtAnswers& answers, const std::function<void(Code)>& mend = {});
