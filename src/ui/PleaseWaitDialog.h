// The window in front of a job on a worker thread: what it does, how far it is, and Cancel.
#pragma once

#include <atomic>
#include <mutex>

#include "core/threads/Job.h"
#include "ui/ControlButton.h"
#include "ui/ControlSlider.h"
#include "ui/ControlStaticText.h"
#include "ui/Dialog.h"

// The job changes values from its thread; the window follows them a little later, on the main thread.
class CZR_PleaseWaitDialog : public CZR_Dialog, public JobWindow {
 public:
  explicit CZR_PleaseWaitDialog(std::string_view title) : m_title(title) {}

  void SetStatus(std::string_view text) override;
  void SetProgress(long value, long of) override;  // of nothing: how far is not known
  bool IsCancelled() const override { return m_cancelled; }
  void SetCanCancel(bool can) override;

  void RunModal() override;
  void End() override;

  bool OnCommand(Code command) override;
  bool OnClose() override;  // cancels where that is possible

 protected:
  CZR_PleaseWaitDialog(std::string_view title, const char* controller, bool canCancel)
      : m_title(title), m_controller(controller), m_canCancel(canCancel) {}
  void InitControls() override;
  void UpdateControlsFromData() override;
  void UpdateSoon();  // from any thread
  bool CanCancel() const { return m_canCancel && !m_cancelled; }

  CZR_ControlButton m_cancel;

 private:
  CZR_ControlStaticText m_statusText;
  CZR_ControlProgressBar m_bar;

  const CZR_String m_title;
  const char* const m_controller = "CZRNS_PleaseWaitWindowController";
  std::mutex m_mutex;
  CZR_String m_status{};                 // with the mutex
  long m_value = 0, m_of = 0;            // with the mutex
  std::atomic<bool> m_updating = false;  // an update is on its way
  std::atomic<bool> m_canCancel = true, m_cancelled = false;
  bool m_ended = false;
};
