// How a project is cut, as a text: an attribute, which other versions of the program pass over.
#pragma once

#include "document/cut/CutPlan.h"

// All but LaserPlacement::rotary, a round piece that a laser turns: DocumentElements.cpp writes that as attributes of
// its own. Empty: the rest is as in a new project.
CZR_String ZR_WriteCutPlan(const CutPlan& plan);
void ZR_ReadCutPlan(const CZR_String& text, CutPlan& plan);  // what is missing or damaged stays as it is
