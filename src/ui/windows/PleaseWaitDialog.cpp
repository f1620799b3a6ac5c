#include "ui/windows/PleaseWaitDialog.h"

#include "core/threads/MainQueue.h"

namespace Text {
constexpr TextId kStopping{9002};
}

namespace {

using namespace std::chrono_literals;

constexpr std::chrono::milliseconds kUpdateInterval = 30ms;  // a busy job must not keep the main thread busy
constexpr std::chrono::milliseconds kShowAfter = 200ms;      // shorter jobs show no window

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

bool CZR_PleaseWaitDialog::IsCancelled() const {
  if (Cancelling unasked = Cancelling::OnceAsked;
      m_cancelling == unasked && m_cancelling.compare_exchange_strong(unasked, Cancelling::Offered))
    const_cast<CZR_PleaseWaitDialog*>(this)->UpdateSoon();  // to the job, asking changes nothing
  if (!m_cancelled) return false;
  m_hasTold = true;
  return true;
}

void CZR_PleaseWaitDialog::SetCanCancel(bool can) {
  m_cancelling = can ? Cancelling::Offered : Cancelling::Forbidden;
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
  if (CreateModalWindow(m_controller)) {
    SetTitle(m_title);
    CZRNS_Dialog_Impl::RunModal(m_impl, kShowAfter);
    if (!m_ended) m_cancelled = true;  // the program ends, or the window's owner has gone
  }
  // The job is waited for also without a window, since its layout is missing, say.
  ZR_RunMainUntil([this] { return m_ended; });
}

void CZR_PleaseWaitDialog::End() {
  m_ended = true;
  EndDialog(m_cancelled ? Answer::kCancel : Answer::kOk);
}

bool CZR_PleaseWaitDialog::OnCommand(Code command) {
  if (command != Answer::kCancel) return false;
  m_cancelled = true;  // the job sees it, stops, and ends the window
  UpdateControlsFromData();
  return true;
}

bool CZR_PleaseWaitDialog::OnClose() {
  if (m_cancelling != Cancelling::Forbidden) OnCommand(Answer::kCancel);
  return true;  // closes when the job is over
}

void CZR_PleaseWaitDialog::InitControls() {
  AttachControls({{"sSta"_code, &m_statusText}, {"pbCt"_code, &m_bar}, {"not!"_code, &m_cancel}});
}

void CZR_PleaseWaitDialog::UpdateControlsFromData() {
  const std::lock_guard lock(m_mutex);
  m_statusText.SetText(m_cancelled ? CZR_String(Text::kStopping) : m_status);
  m_bar.SetRange(0, m_cancelled ? 0 : m_of);
  m_bar.SetValue(m_value);
  m_cancel.Enable(CanCancel());
}
