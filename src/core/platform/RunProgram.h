// Other programs, started without a shell: an argument is never more than an argument.
#pragma once

#include <chrono>
#include <optional>
#include <vector>

#include "core/text/String.h"

struct ProgramResult {
  int status = 0;       // 128 and the signal's number, if one has ended it
  CZR_String output{};  // with its complaints; the first 64 MB
};

// The first argument is the program, looked for in PATH; it reads nothing. None: it cannot be started, or was not over
// in time and was killed, with all that it had started.
std::optional<ProgramResult> ZR_RunProgram(const std::vector<CZR_String>& arguments, std::chrono::seconds limit);
