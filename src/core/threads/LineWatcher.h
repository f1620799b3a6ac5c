// Lets a job's window say that the cutter takes no data for a while. The job's status is kept,
// and shown again afterwards.
#pragma once

class LineWatcher {
 public:
  virtual ~LineWatcher() = default;
  virtual void SetHeld(bool isHeld) const = 0;  // any thread, never waits
};
