// What happens from the program's start until it can be used: a table of steps.
#pragma once

#include <functional>
#include <span>

struct StartStep {
  const char* log;           // its line in the log
  unsigned long status = 0;  // the number of what the splash window says meanwhile; 0: what it said before
  void (*run)();
};

std::span<const StartStep> ZR_StepsBeforeWindow();
std::span<const StartStep> ZR_StepsAfterWindow();  // once it can be seen

void ZR_RunSteps(std::span<const StartStep> steps, const std::function<void(unsigned long status)>& tell);
