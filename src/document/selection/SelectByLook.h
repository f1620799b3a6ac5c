// Selects objects that have the same fill or stroke, and gives objects the fill or stroke of another.
#pragma once

#include <span>

#include "geometry/Point.h"

class CZR_VyrnObject;
class CZR_VyrnPage;

enum class Look { Fill, Stroke };

// Selects all objects whose fill or stroke (its type, and the colour, pattern, gradient or pen) is that of the selected
// ones or, without a selection, of new objects. A group of one plain colour, or without any, is selected as a whole. If
// a group of several colours is selected, the member that the user has clicked decides; without one, nothing is
// selected by it, nor by a selection of several types.
void ZR_SelectByLook(CZR_VyrnPage& page, Look which, const CZR_VyrnObject* clicked = nullptr,
                     bool onlySelected = false);

// Gives the shape or letter that is seen at a point; null: none. The point is in inches, the reach of lines in units.
const CZR_VyrnObject* ZR_FindLookAt(CZR_VyrnPage& page, Point at, double reach);
// Gives the source's fill or stroke to the selected objects and to `others`, within the open edit. They keep their
// opacity, and the width and shape of their strokes.
void ZR_PickLook(CZR_VyrnPage& page, const CZR_VyrnObject& source, Look which, std::span<CZR_VyrnObject* const> others);
