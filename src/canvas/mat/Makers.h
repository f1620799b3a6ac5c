// The mats of all makers of cutters, a row each.
#pragma once

#include "canvas/mat/VyrnMatStyle.h"
#include "document/Neighbours.h"

// By the maker's number in documents; any other gives a plain mat. Greys are percentages, from the settings.
CZR_VyrnMatStyle ZR_GetMatStyle(int maker, const CutterFrame& cutter, long minorGrey, long majorGrey);
