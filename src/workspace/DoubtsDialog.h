// The one window that asks before a job: all doubts together.
#pragma once

#include "document/cut/Doubts.h"
#include "ui/Dialog.h"
#include "ui/controls/ControlButton.h"

class DoubtsDialog : public CZR_Dialog {
 public:
  static constexpr std::size_t kMost = 6;  // rows of its layout

  explicit DoubtsDialog(std::vector<Doubt> doubts);  // of more than that, the first ones
  Code Run(DoubtAnswers& answers);                   // "ok  ", or what else the user wants: then nothing is answered
  bool OnCommand(Code command) override;

 private:
  void InitControls() override;

  std::vector<Doubt> m_doubts;
  std::array<CZR_Control, kMost> m_texts;
  CZR_ControlButton m_mend;
};

// Shows them with the answers that they have. Where a command is wanted instead, it is false, too.
bool ZR_ReviewDoubts(std::vector<Doubt> doubts, DoubtAnswers& answers, const std::function<void(Code)>& mend = {});
// Only those that have no answer yet; without one, no window.
bool ZR_SettleDoubts(std::vector<Doubt> doubts, DoubtAnswers& answers, const std::function<void(Code)>& mend = {});
