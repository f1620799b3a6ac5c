#include "core/color/Random.h"

#include <cstdlib>

static_assert(RAND_MAX == 0x7FFFFFFF);

long ZR_Rand() { return std::rand(); }

long ZR_RandRange(long high, long low) { return high > low ? low + ZR_Rand() % (high - low + 1) : low; }
