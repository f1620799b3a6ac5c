// What a job's window may also tell: for a while the other end of the line takes nothing. The status stays as it is,
// and is seen again afterwards.
#pragma once

class LineWatcher {
 public:
  virtual ~LineWatcher() = default;
  virtual void SetHeld(bool isHeld) const = 0;  // any thread, never waits
};
