#include "workspace/DoubtsDialog.h"

DoubtsDialog::DoubtsDialog(std::vector<Doubt> doubts) : m_doubts(std::move(doubts)) {
  if (m_doubts.size() > kMost) m_doubts.erase(m_doubts.begin() + kMost, m_doubts.end());
}

Code DoubtsDialog::Run(DoubtAnswers& answers) {
  const Code end = DoModal("CZRNS_VyrnDoubtsWindowController");
  if (end != Answer::kOk) return end;
  for (const Doubt& each : m_doubts) ZR_Answer(answers, each);
  return end;
}

void DoubtsDialog::InitControls() {
  for (std::size_t i = 0; i < kMost; ++i) {
    AttachControls({{Code("sDb0"_code + i), &m_texts[i]}});
    m_texts[i].Show(i < m_doubts.size());
    if (i < m_doubts.size()) m_texts[i].SetText(m_doubts[i].text);
  }
  AttachControls({{"bMnd"_code, &m_mend}});
  const auto mendable = std::ranges::find_if(m_doubts, &Doubt::mending);
  m_mend.Show(mendable != m_doubts.end());
  if (mendable != m_doubts.end()) m_mend.SetText(CZR_String(mendable->command));
}

bool DoubtsDialog::OnCommand(Code command) {
  if (command != m_mend.GetCode()) return CZR_Dialog::OnCommand(command);
  EndDialog(std::ranges::find_if(m_doubts, &Doubt::mending)->mending);
  return true;
}

bool ZR_SettleDoubts(std::vector<Doubt> doubts, DoubtAnswers& answers, const std::function<void(Code)>& mend) {
  const auto isAnswered = [&answers](const Doubt& doubt) { return ZR_IsAnswered(answers, doubt); };
  std::erase_if(doubts, isAnswered);
  while (!doubts.empty()) {  // the window shows only the first of very many
    const Code end = DoubtsDialog(doubts).Run(answers);
    if (end != Answer::kOk && end != Answer::kCancel && mend) mend(end);
    if (end != Answer::kOk) return false;
    std::erase_if(doubts, isAnswered);
  }
  return true;
}
