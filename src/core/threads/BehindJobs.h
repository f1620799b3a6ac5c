// Tells windows and views whether they must keep still. While a job runs, all that was open before is held: it
// must not touch what the job may read or change, and not even fill in cached values. What the job itself
// opens is free. Main thread.
#pragma once

#include "core/threads/Job.h"
#include "core/threads/MainQueue.h"

class BehindJobs {
 public:
  bool IsHeld() const { return !m_isJobs && ZR_IsJobRunning(); }

  void CallWhenFree(std::function<void()> call) const {  // runs at once if nothing is held
    if (!IsHeld()) return call();
    // Whoever ran the job goes on first.
    ZR_CallAfterJobs([*this, call = std::move(call)] { ZR_PostToMain([*this, call] { CallWhenFree(call); }); });
  }

 private:
  bool m_isJobs = ZR_IsJobRunning();  // true: a job has opened this window
};
