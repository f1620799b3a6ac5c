// Pages paint the area and the line of one path one after the other. Here they become one shape, which is cut once.
#pragma once

#include <vector>

#include "document/objects/ObjectPtr.h"

// Only neighbours, so that nothing lies between. Where one shape cannot look like both, its area is only printed.
void ZR_JoinPaints(std::vector<ObjectPtr>& objects);

// A clip that is full of one colour or gradient is a shape that is filled with it. False: it is another one.
bool ZR_TakeFullClip(CZR_VyrnObject& outline, const CZR_VyrnObject& content);
