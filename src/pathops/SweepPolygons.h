// Clipper's polygons and the sweep's shapes. A step of ours is one of the sweep's grid, and windings count alike.
#pragma once

#include "pathops/ClipperBridge.h"
#include "sweep/Shape.h"

void ZR_AddPolygon(const IntPolygon& polygon, Sweep::Shape& shape);
Sweep::Shape ZR_ShapeOf(const IntPolygons& polygons);
// The polygons of a clean shape: outer ones run the positive way round, and holes the other.
IntPolygons ZR_PolygonsOf(const Sweep::Shape& shape);
Sweep::Shape ZR_Reversed(const Sweep::Shape& shape);  // each edge runs the other way
// What a and b, which fill by the even-odd rule, make together: in time with their number, where Clipper's grows with
// its square. Nothing: it has failed.
std::optional<IntPolygons> ZR_CombineBySweep(const IntPolygons& a, const IntPolygons& b, BoolOp op);
// Rings that are smaller than so many units both ways go, but for those that one of the areas came with. Without a
// size, those go that are too small to be cut.
void ZR_DropSpecks(IntPolygons& made, const std::vector<const IntPolygons*>& from,
                   double size = 0.05 / 25.4 * kUnitsPerInch);
// All of them as one, to be swept with Positive. Where they lie over each other, neighbours are swept first: most of
// their lines are gone before the others come.
Sweep::Shape ZR_JoinNeighbours(const std::vector<Sweep::Shape>& shapes);
