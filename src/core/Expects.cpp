#include "core/Expects.h"

#include <spdlog/spdlog.h>

#include <atomic>

static std::atomic<bool> g_goesOn = false;

void ZR_GoOnWhenUnexpected() { g_goesOn = true; }

void ZR_TellUnexpected(const char* condition, const char* function) {
  spdlog::error("{} expects {}", function, condition);
  if (!g_goesOn) std::abort();
}
