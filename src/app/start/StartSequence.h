// What happens from the program's start until it can be used: a table of steps.
#pragma once

#include <functional>
#include <span>

#include "core/text/String.h"

struct StartStep {
  const char* log;  // the step's line in the log
  TextId status{};  // what the splash window shows during the step; none: the last text stays
  void (*run)();
};

std::span<const StartStep> ZR_StepsBeforeWindow();
std::span<const StartStep> ZR_StepsAfterWindow();  // these run once the main window can be seen

void ZR_RunSteps(std::span<const StartStep> steps, const std::function<void(TextId status)>& tell);
