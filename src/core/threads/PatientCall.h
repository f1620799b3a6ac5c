// Calls that may never come back, as those to the disk of a server that has gone. Each runs on a thread of its own, and
// is left behind when nobody waits for it any longer: it must own all that it uses.
#pragma once

#include <chrono>
#include <functional>
#include <memory>

class PatientCall {
 public:
  explicit PatientCall(std::function<void()> call);
  bool WaitFor(std::chrono::milliseconds time) const;  // true: it is back; what it has thrown is thrown here

 private:
  struct State;
  std::shared_ptr<State> m_state;
};

// Back when the call is. Within a StopScope it is left behind as soon as the work is to stop, by WorkStopped; the call
// may ask whether it was.
void ZR_CallPatiently(std::function<void()> call);
