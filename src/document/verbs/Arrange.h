// Aligns, distributes and mirrors objects, and puts them where there is room.
//
// Boxes are in inches. The functions record what they change in the open edit; an object that is in its place stays.
#pragma once

#include "document/DocumentMat.h"
#include "document/selection/VyrnSelection.h"

enum class Axis { X, Y };
enum class Edge { Start, Center, End, Gaps };  // Gaps: equal gaps, only to distribute

// Aligns each object by itself.
void ZR_Align(CZR_VyrnSelection& objects, Axis axis, Edge edge, const CZR_DoubleRect& to);
// Distributes objects between two sides of the box, in the order in which they lie. Fewer than
// three stay where they are. `skipFirst`: the first one in the list stays, too: the others are distributed over it.
void ZR_Distribute(CZR_VyrnSelection& objects, Axis axis, Edge edge, const CZR_DoubleRect& within, bool skipFirst);
// Mirrors all objects as one block, which keeps its place.
void ZR_Flip(CZR_VyrnSelection& objects, Axis axis);
// Scales all objects as one block over the material that the cutter reaches, less a sixteenth of an inch at each side.
void ZR_FitToMat(CZR_VyrnSelection& objects, const DocumentMat& mat, bool scaleStroke);
// Gives a place (inches) where an object of that size covers no other: `at` itself, or else beside the
// objects there, at the end of their row or below it. If the mat has no room for that, a little aside from
// the object that begins at `at`.
Point ZR_FindFreePlace(const CZR_VyrnPage& page, Point at, Point size);
// Scales an object so that `fixed` stays where it is. The caller records it.
void ZR_Stretch(CZR_VyrnObject& object, Point factors, Point fixed, bool scaleStroke);
// Shrinks an object in proportion, about the origin, so that it fits the mat. `whole`: the size in inches of the
// drawing that it is a part of.
void ZR_ShrinkToMat(const DocumentMat& mat, Point whole, CZR_VyrnObject& object);

CZR_DoubleRect ZR_GetOrientedUsableArea(const DocumentMat& mat);  // what the cutter reaches, as the page lies; inches
