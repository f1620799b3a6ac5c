// Moves, stretches, turns and mirrors objects.
#pragma once

#include <optional>

class CZR_VyrnObject;

void ZR_Move(CZR_VyrnObject& object, double dx, double dy);            // inches
void ZR_Scale(CZR_VyrnObject& object, double sx, double sy);           // about the document's origin
void ZR_SetSize(CZR_VyrnObject& object, double width, double height);  // inches; below 0 mirrors; see KeepAspectRatio
void ZR_Rotate(CZR_VyrnObject& object, double degrees);  // about its RotationCenter, or else the centre of its box
void ZR_RotateSkew(CZR_VyrnObject& object, double degreesX, double degreesY);
void ZR_RotateAboutOrigin(CZR_VyrnObject& object, double degreesX, double degreesY);  // or about its RotationCenter
// The axis in inches; none: the object stays in place.
void ZR_FlipHorizontal(CZR_VyrnObject& object, std::optional<double> axis = {});
void ZR_FlipVertical(CZR_VyrnObject& object, std::optional<double> axis = {});
