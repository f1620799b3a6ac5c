// For windows and views. What is open when a job begins is held until it is over: it must not touch what the job may be
// reading or changing, not even to fill in what is kept for later. What the job itself opens is free. Main thread.
#pragma once

#include "core/threads/Job.h"
#include "core/threads/MainQueue.h"

class BehindJobs {
 public:
  bool IsHeld() const { return !m_isJobs && ZR_IsJobRunning(); }

  void CallWhenFree(std::function<void()> call) const {  // at once, if it is not held
    if (!IsHeld()) return call();
    // Whoever ran the job goes on first.
    ZR_CallAfterJobs([*this, call = std::move(call)] { ZR_PostToMain([*this, call] { CallWhenFree(call); }); });
  }

 private:
  bool m_isJobs = ZR_IsJobRunning();  // a job has opened it
};
