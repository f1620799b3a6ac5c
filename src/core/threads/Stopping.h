// Brings the user's Cancel to the loops of long work, so that the functions in between need not pass it on.
#pragma once

#include <functional>

struct WorkStopped {};  // thrown; whoever made the scope catches it

// While it lives, ZR_RunInParallel and ZR_StopIfAsked throw WorkStopped on this thread when the work is to stop. All
// threads that help with the work ask the given function.
class StopScope {
 public:
  explicit StopScope(std::function<bool()> isStopped);
  StopScope(const StopScope&) = delete;
  StopScope& operator=(const StopScope&) = delete;
  ~StopScope();

 private:
  std::function<bool()> m_isStopped;
  const std::function<bool()>* m_before;
};

void ZR_StopIfAsked();  // call it in long loops
