// Numbers by chance, from one sequence for the whole program.
#pragma once

long ZR_Rand();                          // 0 to 2^31 - 1
long ZR_RandRange(long high, long low);  // the upper bound comes first; both bounds are possible results
