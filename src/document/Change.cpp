#include "document/Change.h"

#include <atomic>

static std::atomic<std::uint64_t> g_last = 0;

std::uint64_t ZR_NextChange() { return ++g_last; }

std::uint64_t ZR_LastChange() { return g_last; }
