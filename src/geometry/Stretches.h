// Outlines divided where something changes along them, by their own lines and curves: what is straight stays straight.
#pragma once

#include <functional>
#include <vector>

#include "geometry/Segments.h"

struct Stretch {  // counted in segments; of a round, it may run on over the first node
  double from, to;
  int kind;
};

struct OutlinePlace {
  Point at;
  Point along;  // one unit, the way the outline runs
  double near;  // units: what is nearer is there
};

// What it is like at a place; asked on several threads.
using KindOf = std::function<int(const OutlinePlace&)>;

// One after another, from the start to the end. Those shorter than a unit belong to what is beside them.
std::vector<Stretch> ZR_FindStretches(const OutlineSegments& outline, bool isClosed, double near, const KindOf& kindOf);
OutlineSegments ZR_GetStretch(const OutlineSegments& outline, const Stretch& stretch);

// Lines whose ends meet become one; those that come back to their start are closed. `mayJoin` is asked for two of them.
struct JoinedLine {
  OutlineSegments segments;
  bool isClosed = false;
  std::size_t first = 0;  // of the lines that it was made of, the one with the lowest number
};
std::vector<JoinedLine> ZR_JoinLines(std::vector<OutlineSegments> lines, double near,
                                     const std::function<bool(std::size_t, std::size_t)>& mayJoin);
