// Open sub-paths joined end to end. An object that has given all of its sub-paths away is deleted.
#pragma once

#include "pathops/Inputs.h"

class CZR_VyrnNodeSelection;

// All in the objects whose ends lie less than 0.8 units apart, in x and in y. A single object is left alone. A loop is
// closed only when its last two parts run towards each other.
void ZR_JoinPaths(ObjectSpan objects);
// By a straight segment. False: not exactly two nodes, at the ends of two open sub-paths.
bool ZR_JoinSelectedNodes(const CZR_VyrnNodeSelection& nodes);
