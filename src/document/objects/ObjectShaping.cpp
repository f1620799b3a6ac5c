#include "document/objects/ObjectShaping.h"

#include <cmath>

#include "document/objects/VyrnObject.h"
#include "geometry/PageUnits.h"

void ZR_Move(CZR_VyrnObject& object, double dx, double dy) {
  object.SetOwn(Attributes::RotationCenter, {});
  object.Transform(CZR_Matrix::Translation(dx * kUnitsPerInch, dy * kUnitsPerInch), TransformFlags::Store);
}

void ZR_Scale(CZR_VyrnObject& object, double sx, double sy) {
  object.SetOwn(Attributes::RotationCenter, {});
  object.Transform(CZR_Matrix::Scaling(sx, sy), TransformFlags::Store);
}

// The factor for a side: 1 if a length is 0, which cannot be stretched; below 0, which mirrors, if the wanted one is.
static double Factor(double from, double to, double wanted) {
  const double factor = from == 0 || to == 0 ? 1 : to / from;
  return wanted < 0 ? -factor : factor;
}

void ZR_SetSize(CZR_VyrnObject& object, double width, double height) {
  const Point now = object.GetSize();
  Point next{std::abs(width), std::abs(height)};
  const bool flat = next.x == 0 || next.y == 0 || now.x == 0 || now.y == 0;
  if (!flat && object.GetOwn(Attributes::KeepAspectRatio)) {
    if (next.x != now.x) {
      next.y = next.x * now.y / now.x;
    } else {
      next.x = next.y * now.x / now.y;
    }
  }
  ZR_Scale(object, Factor(now.x, next.x, width), Factor(now.y, next.y, height));
}

static void RotateAbout(CZR_VyrnObject& object, Point pivot, double degreesX, double degreesY) {
  if (degreesX == 0 && degreesY == 0) return object.Transform({}, TransformFlags::Store);
  const CZR_Matrix x = CZR_Matrix::Rotation(degreesX), y = CZR_Matrix::Rotation(degreesY);
  CZR_Matrix turn = CZR_Matrix::Translation(-pivot.x * kUnitsPerInch, -pivot.y * kUnitsPerInch);
  // The new x follows from one angle, and the new y from the other.
  turn.Concat(CZR_Matrix::Affine(x.m[0][0], y.m[0][1], x.m[1][0], y.m[1][1], 0, 0));
  turn.Translate(pivot.x * kUnitsPerInch, pivot.y * kUnitsPerInch);
  object.Transform(turn, TransformFlags::Store);
}

void ZR_Rotate(CZR_VyrnObject& object, double degrees) {
  ZR_RotateSkew(object, degrees, object.GetOwn(Attributes::RotateType) == RotateType::Skew ? 0 : degrees);
}

void ZR_RotateSkew(CZR_VyrnObject& object, double degreesX, double degreesY) {
  const PivotPoint& pivot = object.GetOwn(Attributes::RotationCenter);
  RotateAbout(object, pivot ? *pivot : object.GetCenter(), degreesX, degreesY);
}

void ZR_RotateAboutOrigin(CZR_VyrnObject& object, double degreesX, double degreesY) {
  RotateAbout(object, object.GetOwn(Attributes::RotationCenter).value_or(Point{}), degreesX, degreesY);
}

void ZR_FlipHorizontal(CZR_VyrnObject& object, std::optional<double> axis) {
  const Point at = object.GetPosition(), size = object.GetSize();
  ZR_SetSize(object, -size.x, size.y);
  object.SetPosition(axis ? 2 * *axis - at.x - size.x : at.x, at.y);
}

void ZR_FlipVertical(CZR_VyrnObject& object, std::optional<double> axis) {
  const Point at = object.GetPosition(), size = object.GetSize();
  ZR_SetSize(object, size.x, -size.y);
  object.SetPosition(at.x, axis ? 2 * *axis - at.y - size.y : at.y);
}
