// Moves, stretches, turns and mirrors objects.
#pragma once

#include <optional>

class CZR_VyrnObject;

void ZR_Move(CZR_VyrnObject& object, double dx, double dy);            // inches
void ZR_Scale(CZR_VyrnObject& object, double sx, double sy);           // about the document's origin
void ZR_SetSize(CZR_VyrnObject& object, double width, double height);  // inches; below 0 mirrors; see KeepAspectRatio
void ZR_Rotate(CZR_VyrnObject& object, double degrees);  // about its RotationCenter, or else the centre of its box
// The new x of each point follows from one angle, and the new y from the other: two different ones skew the object.
// Both turn it about its RotationCenter; without one, the first about the centre of its box, and the second about the
// page's origin.
void ZR_RotateSkew(CZR_VyrnObject& object, double degreesX, double degreesY);
void ZR_RotateAboutOrigin(CZR_VyrnObject& object, double degreesX, double degreesY);
// The axis in inches; none: the object stays in place.
void ZR_FlipHorizontal(CZR_VyrnObject& object, std::optional<double> axis = {});
void ZR_FlipVertical(CZR_VyrnObject& object, std::optional<double> axis = {});
