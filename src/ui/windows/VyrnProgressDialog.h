// The window in front of a cutter's job: besides Cancel it has Pause, Rewind and Done, as the device offers them.
#pragma once

#include "core/threads/LineWatcher.h"
#include "ui/windows/PleaseWaitDialog.h"

class CZR_VyrnProgressDialog : public CZR_PleaseWaitDialog, public LineWatcher {
 public:
  explicit CZR_VyrnProgressDialog(std::string_view title)
      : CZR_PleaseWaitDialog(title, "CZRNS_VyrnProgressWindowController") {}

  void SetCanPause(bool can) override;  // false: Pause is grey, as while the cutter cannot stop
  void DisablePause() override;         // the window has no such button: this cutter never pauses
  bool IsPaused() const override { return m_paused; }
  void SetCanRewind(bool can) override { Offer(kRewind, can); }
  bool IsRewindRequested() const override { return m_pressed == kRewind; }
  // The line to the cutter stays open until the user presses Done: some lose the end of a job if it is closed before.
  void SetCanKeepConnectionAlive(bool can) override { Offer(kDone, can); }
  bool IsDoneRequested() const override { return m_pressed == kDone; }

  void SetHeld(bool isHeld) const override;

  bool OnCommand(Code command) override;

 protected:
  CZR_VyrnProgressDialog(std::string_view title, const char* controller) : CZR_PleaseWaitDialog(title, controller) {}
  void InitControls() override;
  void UpdateControlsFromData() override;

 private:
  static constexpr Code kRewind = "bRew"_code, kDone = "bDon"_code;

  void Offer(Code button, bool can);

  CZR_ControlButton m_pause, m_rewind, m_done;
  CZRNS_StayAwake_Impl m_awake{"cutting"};
  std::atomic<bool> m_canPause = true, m_hasPause = true, m_paused = false;
  mutable std::atomic<bool> m_isHeld = false;
  std::atomic<Code> m_offered = 0, m_pressed = 0;  // kRewind, kDone or none
};
