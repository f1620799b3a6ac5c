#include "ui/PleaseWaitDialog.h"

#include <algorithm>

#include "core/threads/MainQueue.h"

namespace {

using namespace std::chrono_literals;

constexpr std::chrono::milliseconds kUpdateInterval = 30ms;  // a busy job must not keep the main thread busy
constexpr std::chrono::milliseconds kShowAfter = 200ms;      // shorter jobs show no window
constexpr long kBarSteps = 1000;                             // jobs count bytes, bars only up to 2^31

}  // namespace

void CZR_PleaseWaitDialog::SetStatus(std::string_view text) {
  {
    const std::lock_guard lock(m_mutex);
    m_status = CZR_String(text);
  }
  UpdateSoon();
}

void CZR_PleaseWaitDialog::SetProgress(long value, long of) {
  {
    const std::lock_guard lock(m_mutex);
    m_value = value;
    m_of = of;
  }
  UpdateSoon();
}

void CZR_PleaseWaitDialog::SetCanCancel(bool can) {
  m_canCancel = can;
  UpdateSoon();
}

void CZR_PleaseWaitDialog::UpdateSoon() {
  if (m_updating.exchange(true)) return;
  After(kUpdateInterval, [this] {
    m_updating = false;
    UpdateControlsFromData();
  });
}

void CZR_PleaseWaitDialog::RunModal() {
  if (m_ended) return;
  if (CreateWindow(m_controller)) {
    SetTitle(m_title);
    CZRNS_Dialog_Impl::RunModal(m_impl, kShowAfter);
    if (!m_ended) m_cancelled = true;  // the program ends, or the window's owner has gone
  }
  // The job is waited for also without a window, since its layout is missing, say.
  ZR_RunMainUntil([this] { return m_ended; });
}

void CZR_PleaseWaitDialog::End() {
  m_ended = true;
  EndDialog(m_cancelled ? "not!"_code : "ok  "_code);
}

bool CZR_PleaseWaitDialog::OnCommand(Code command) {
  if (command != "not!"_code) return false;
  m_cancelled = true;  // the job sees it, stops, and ends the window
  UpdateControlsFromData();
  return true;
}

bool CZR_PleaseWaitDialog::OnClose() {
  if (CanCancel()) OnCommand("not!"_code);
  return true;  // closes when the job is over
}

void CZR_PleaseWaitDialog::InitControls() {
  AttachControls({{"sSta"_code, &m_statusText}, {"pbCt"_code, &m_bar}, {"not!"_code, &m_cancel}});
}

void CZR_PleaseWaitDialog::UpdateControlsFromData() {
  const std::lock_guard lock(m_mutex);
  m_statusText.SetText(m_status);
  m_bar.SetRange(0, m_of > 0 ? kBarSteps : 0);
  if (m_of > 0) m_bar.SetValue(long(double(std::clamp(m_value, 0L, m_of)) / double(m_of) * kBarSteps));
  m_cancel.Enable(CanCancel());
}
