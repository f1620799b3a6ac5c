// Objects by their fill or stroke: selecting those that look alike, and making them look like another.
#pragma once

#include <span>

#include "geometry/Point.h"

class CZR_VyrnObject;
class CZR_VyrnPage;

enum class Look { Fill, Stroke };

// All whose type and colour, pattern, gradient or pen are those of the selection or, without one, of new objects. A
// group of one plain colour, or without any, is selected as a whole. Of a selected group the member counts that the
// user has clicked; without one, nothing follows of a group of several colours, nor of a selection of several types.
void ZR_SelectByLook(CZR_VyrnPage& page, Look which, const CZR_VyrnObject* clicked = nullptr,
                     bool onlySelected = false);

// The shape or letter that is seen at a point; null: none. Inches, and units for the reach of lines.
const CZR_VyrnObject* ZR_FindLookAt(CZR_VyrnPage& page, Point at, double reach);
// Gives that of the source, in the edit that is open, to the selected objects and to others. Opacity and all that
// shapes a stroke stay.
void ZR_PickLook(CZR_VyrnPage& page, const CZR_VyrnObject& source, Look which, std::span<CZR_VyrnObject* const> others);
