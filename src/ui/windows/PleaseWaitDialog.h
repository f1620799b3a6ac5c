// The window in front of a job on a worker thread: what it does, how far it is, and Cancel.
#pragma once

#include <atomic>
#include <mutex>

#include "core/threads/Job.h"
#include "ui/Dialog.h"
#include "ui/controls/ControlButton.h"
#include "ui/controls/ControlSlider.h"
#include "ui/controls/ControlStaticText.h"

// The job changes values from its thread; the window follows them a little later, on the main thread.
class CZR_PleaseWaitDialog : public CZR_Dialog, public JobWindow {
 public:
  explicit CZR_PleaseWaitDialog(std::string_view title) : m_title(title) {}

  void SetStatus(std::string_view text) override;
  void SetProgress(long value, long of) override;  // `of` 0: how far the job is, is not known
  bool IsCancelled() const override;
  void SetCanCancel(bool can) override;

  void RunModal() override;
  void End() override;
  bool HasToldOfCancel() const override { return m_hasTold; }  // the job, by IsCancelled

  bool OnCommand(Code command) override;
  bool OnClose() override;  // cancels the job where that is possible; the window closes when the job is over

 protected:
  // With a window of its own, Cancel is offered only by SetCanCancel. Usually the job's first IsCancelled offers it.
  CZR_PleaseWaitDialog(std::string_view title, const char* controller)
      : m_title(title), m_controller(controller), m_cancelling(Cancelling::Forbidden) {}
  void InitControls() override;
  void UpdateControlsFromData() override;
  void UpdateSoon();  // from any thread
  bool CanCancel() const { return m_cancelling == Cancelling::Offered && !m_cancelled; }

  CZR_ControlButton m_cancel;
  CZR_ControlStaticText m_statusText;

 private:
  enum class Cancelling { OnceAsked, Offered, Forbidden };

  CZR_ControlProgressBar m_bar;

  const CZR_String m_title;
  const char* const m_controller = "CZRNS_PleaseWaitWindowController";
  std::mutex m_mutex;
  CZR_String m_status{};                 // guarded by the mutex
  long m_value = 0, m_of = 0;            // guarded by the mutex
  std::atomic<bool> m_updating = false;  // an update is on its way
  mutable std::atomic<Cancelling> m_cancelling = Cancelling::OnceAsked;
  mutable std::atomic<bool> m_hasTold = false;
  std::atomic<bool> m_cancelled = false;
  bool m_ended = false;
};
