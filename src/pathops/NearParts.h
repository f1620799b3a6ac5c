// Reduces a large area to what lies near a figure, so that it can be combined quickly with each of many figures.
#pragma once

#include <functional>
#include <span>

#include "pathops/ClipperBridge.h"

// Calls use(i, near) for each figure, on all cores and in no order. Within the box of that figure, `near` fills what
// the area does, and has the same lines.
void ZR_ForEachNear(std::span<const IntFigure> figures, const IntFigure& area,
                    const std::function<void(std::size_t i, const IntFigure& near)>& use);
// The same for a single box, in units.
IntPolygons ZR_GetNear(const IntPolygons& area, const CZR_DoubleRect& box);
// False: no outline of one comes as near to one of the other, in units. They lie beside or within each other.
bool ZR_MayMeet(const IntPolygons& a, const IntPolygons& b, double apart);
