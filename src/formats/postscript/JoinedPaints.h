// Joins the fill and the line of one path, which pages paint one after the other, into one
// shape, so that it is cut once.
#pragma once

#include <vector>

#include "document/objects/ObjectPtr.h"

// Joins only neighbours, so that nothing lies between them. If one shape cannot look like both,
// the area is only printed.
void ZR_JoinPaints(std::vector<ObjectPtr>& objects);

// Turns a clip that is filled with one colour or gradient into a shape with that fill. False:
// the clip has other content.
bool ZR_TakeFullClip(CZR_VyrnObject& outline, const CZR_VyrnObject& content);
