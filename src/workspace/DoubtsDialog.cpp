#include "workspace/DoubtsDialog.h"

DoubtsDialog::DoubtsDialog(std::vector<Doubt> doubts) : m_doubts(std::move(doubts)) {
  if (m_doubts.size() > kMost) m_doubts.erase(m_doubts.begin() + kMost, m_doubts.end());
}

bool DoubtsDialog::Run(DoubtAnswers& answers) {
  if (DoModal("CZRNS_VyrnDoubtsWindowController") != "ok  "_code) return false;
  for (std::size_t i = 0; i < m_doubts.size(); ++i) ZR_Answer(answers, m_doubts[i], m_takesRemedy[i]);
  return true;
}

void DoubtsDialog::InitControls() {
  for (std::size_t i = 0; i < kMost; ++i) {
    AttachControls({{Code("sDb0"_code + i), &m_texts[i]}, {Code("cDb0"_code + i), &m_remedies[i]}});
    const bool isUsed = i < m_doubts.size(), hasRemedy = isUsed && m_doubts[i].remedy != TextId{};
    m_texts[i].Show(isUsed);
    m_remedies[i].Show(hasRemedy);
    if (isUsed) m_texts[i].SetText(m_doubts[i].text);
    if (hasRemedy) m_remedies[i].SetText(CZR_String(m_doubts[i].remedy));
    m_remedies[i].SetCheck(true);
  }
}

bool DoubtsDialog::UpdateDataFromControls() {
  for (std::size_t i = 0; i < kMost; ++i) m_takesRemedy[i] = m_remedies[i].GetCheck();
  return true;
}

bool ZR_SettleDoubts(std::vector<Doubt> doubts, DoubtAnswers& answers) {
  const auto isAnswered = [&answers](const Doubt& doubt) { return ZR_IsAnswered(answers, doubt); };
  while (std::erase_if(doubts, isAnswered), !doubts.empty()) {
    if (!DoubtsDialog(doubts).Run(answers)) return false;
  }
  return true;
}
