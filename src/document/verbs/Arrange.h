// Putting objects in their places: aligned, distributed, mirrored, or stretched over the mat.
//
// Boxes are in inches. The verbs record themselves in the edit that is open; what is in its place already stays.
#pragma once

#include "document/DocumentMat.h"
#include "document/selection/VyrnSelection.h"

enum class Axis { X, Y };
enum class Edge { Start, Center, End, Gaps };  // Gaps: only to distribute

// Each object by itself.
void ZR_Align(CZR_VyrnSelection& objects, Axis axis, Edge edge, const CZR_DoubleRect& to);
// In the order in which they lie, from one side of the box to the other. Fewer than three stay where they are.
void ZR_Distribute(CZR_VyrnSelection& objects, Axis axis, Edge edge, const CZR_DoubleRect& within, bool skipFirst);
// As one block, which keeps its place.
void ZR_Flip(CZR_VyrnSelection& objects, Axis axis);
// As one block, over the material that the cutter reaches, less a sixteenth of an inch all round.
void ZR_FitToMat(CZR_VyrnSelection& objects, const DocumentMat& mat, bool scaleStroke);
// Where something of that size covers nothing, inches: there or beside what lies there, at the end of the row or below.
// Where the mat has no room for it, a little aside from what begins there.
Point ZR_FindFreePlace(const CZR_VyrnPage& page, Point at, Point size);
// That point stays where it is. Its caller records it.
void ZR_Stretch(CZR_VyrnObject& object, Point factors, Point fixed, bool scaleStroke);
// In proportion, about the origin. `whole`: inches, of the picture that it is from; one as large as the mat fits.
void ZR_ShrinkToMat(const DocumentMat& mat, Point whole, CZR_VyrnObject& object);

CZR_DoubleRect ZR_GetOrientedUsableArea(const DocumentMat& mat);  // what the cutter reaches, as the page lies: inches
