// Open sub-paths joined end to end. An object that has given all of its sub-paths away is deleted.
#pragma once

#include "pathops/Inputs.h"

class CZR_VyrnNodeSelection;

// All in the objects whose ends touch. Those less than 0.8 units apart, in x and in y, get a short line between them if
// no other end is near. Nothing moves, and a single object is left alone.
void ZR_JoinPaths(ObjectSpan objects);
// To be called before ZR_JoinPaths. Clipping groups that hold lines, as the pages of a pattern do, are replaced by what
// is seen of their members, if that has ends to join. Gives the new objects.
ObjectList ZR_TakeSeenLines(ObjectSpan objects);
void ZR_CloseLoop(CZR_VyrnPath& path);  // if its ends lie as near as that, and it runs around something
// Joins the nodes by a straight segment. False: not exactly two nodes, at the ends of two open sub-paths.
bool ZR_JoinSelectedNodes(const CZR_VyrnNodeSelection& nodes);
