// How the user's Cancel reaches the loops of long work, without a word in each function on the way.
#pragma once

#include <functional>

struct WorkStopped {};  // thrown; whoever made the scope catches it

// While it lives, ZR_RunInParallel and ZR_StopIfAsked throw WorkStopped on this thread, as soon as it is to stop. That
// is asked by all threads which help.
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

void ZR_StopIfAsked();  // for loops that go on by themselves
