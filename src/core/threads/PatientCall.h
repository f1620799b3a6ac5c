// Calls that may never return, such as those to the disk of a server that has gone. Each runs on its own thread. When
// nobody waits for it any longer it is left alone, so it must own all that it uses.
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

// Waits until the call returns. Within a StopScope, WorkStopped is thrown as soon as the work is to stop, and the call
// is left alone; it can ask whether that has happened.
void ZR_CallPatiently(std::function<void()> call);
