// The one window that asks before a job: all doubts together.
#pragma once

#include "document/cut/Doubts.h"
#include "ui/Dialog.h"
#include "ui/controls/ControlButton.h"

class DoubtsDialog : public CZR_Dialog {
 public:
  static constexpr std::size_t kMost = 6;  // rows of its layout

  explicit DoubtsDialog(std::vector<Doubt> doubts);  // shows the first kMost of them
  // Answer::kOk: those that were shown are answered. Otherwise none is: Answer::kCancel, or the command
  // (Doubt::mending) that the user wants instead.
  Code Run(DoubtAnswers& answers);
  bool OnCommand(Code command) override;

 private:
  void InitControls() override;

  std::vector<Doubt> m_doubts;
  std::array<CZR_Control, kMost> m_texts;
  CZR_ControlButton m_mend;
};

// Asks for the doubts that have no answer yet; when all have one, no window opens. More than fit into one window follow
// in the next. True: all are answered. False: the user has cancelled, or wants the command that helps with one of them,
// which `mend` gets. Callers whose doubts name no command leave that out.
bool ZR_SettleDoubts(std::vector<Doubt> doubts, DoubtAnswers& answers, const std::function<void(Code)>& mend = {});
