// For a job without a window: nothing is shown, nobody cancels.
#pragma once

#include "core/threads/Job.h"
#include "core/threads/MainQueue.h"

class UnseenJobWindow : public JobWindow {
 public:
  enum class Input { Served, Held };  // mouse and keys, while the job runs
  explicit UnseenJobWindow(Input input) : m_input(input) {}

  void SetStatus(std::string_view) override {}
  void SetProgress(long, long) override {}
  bool IsCancelled() const override { return false; }
  bool HasToldOfCancel() const override { return false; }
  void RunModal() override {
    const auto hasEnded = [this] { return m_hasEnded; };
    if (m_input == Input::Held) {
      ZR_RunMainHoldingInputUntil(hasEnded);
    } else {
      ZR_RunMainUntil(hasEnded);
    }
  }
  void End() override { m_hasEnded = true; }

 private:
  Input m_input;
  bool m_hasEnded = false;
};
