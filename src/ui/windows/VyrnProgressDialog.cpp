#include "ui/windows/VyrnProgressDialog.h"

namespace Text {
constexpr TextId kPause{1141};
constexpr TextId kResume{1142};
constexpr TextId kTakesNoData{16013};
}  // namespace Text

void CZR_VyrnProgressDialog::SetCanPause(bool can) {
  m_canPause = can;
  UpdateSoon();
}

void CZR_VyrnProgressDialog::DisablePause() {
  m_hasPause = false;
  UpdateSoon();
}

// A cutter offers Rewind or Done. Withdrawing one leaves the other in place, and a press on it still counts.
void CZR_VyrnProgressDialog::Offer(Code button, bool can) {
  if (!can && m_offered != button) return;
  if (can) m_pressed = 0;
  m_offered = can ? button : 0;
  UpdateSoon();
}

void CZR_VyrnProgressDialog::SetHeld(bool isHeld) const {
  m_isHeld = isHeld;
  const_cast<CZR_VyrnProgressDialog*>(this)->UpdateSoon();  // the job only looks on
}

bool CZR_VyrnProgressDialog::OnCommand(Code command) {
  if (command == m_pause.GetCode() && m_canPause) {
    m_canPause = false;  // until the device has paused, or gone on
    m_paused = !m_paused;
  } else if (command != 0 && command == m_offered) {
    m_pressed = command;
  } else {
    return CZR_PleaseWaitDialog::OnCommand(command);
  }
  UpdateControlsFromData();
  return true;
}

void CZR_VyrnProgressDialog::InitControls() {
  CZR_PleaseWaitDialog::InitControls();
  AttachControls({{"bPau"_code, &m_pause}, {kRewind, &m_rewind}, {kDone, &m_done}});
}

void CZR_VyrnProgressDialog::UpdateControlsFromData() {
  CZR_PleaseWaitDialog::UpdateControlsFromData();
  const Code offered = m_offered;
  if (m_isHeld && CanCancel()) m_statusText.SetText(CZR_String(Text::kTakesNoData));
  m_cancel.Show(!offered);
  m_pause.Show(!offered && m_hasPause);
  m_pause.Enable(m_canPause && CanCancel());
  m_pause.SetText(CZR_String(m_paused ? Text::kResume : Text::kPause));
  for (CZR_ControlButton* const button : {&m_rewind, &m_done}) {
    button->Show(button->GetCode() == offered);
    button->Enable(m_pressed == 0);
    if (button->GetCode() == offered) button->SetFocus();
  }
}
