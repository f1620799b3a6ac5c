// Placement lines are sewn twice round, round and back again, or some stitches over their beginning.
#pragma once

#include <vector>

#include "geometry/Point.h"

// Points are tenths of a millimetre apart. Of a line that does nothing but follow its first round again, that round
// is kept, with its start as its end. False: it is no such line, and stays as it is.
bool ZR_KeepFirstRound(std::vector<Point>& line);
