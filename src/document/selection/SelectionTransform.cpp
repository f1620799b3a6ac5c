// The selected objects as one block: measuring, moving, sizing and turning it.
#include "document/objects/ObjectFamily.h"
#include "document/objects/ObjectShaping.h"
#include "document/objects/ObjectStyle.h"
#include "document/objects/VyrnObject.h"
#include "document/selection/ShadowRoom.h"
#include "document/selection/VyrnSelection.h"
#include "geometry/Lines.h"
#include "geometry/PageUnits.h"

static constexpr double kMeasurable = 0.0001;  // inches; sides below it are not stretched

// An object whose box is not finite, as in damaged files, counts only when all are like that.
static CZR_DoubleRect UniteBoxes(std::span<CZR_VyrnObject* const> objects, CZR_VyrnSelection::Boxes which,
                                 const CZR_DoubleRect& (CZR_VyrnObject::*box)() const) {
  CZR_DoubleRect all;
  bool found = false;
  for (const CZR_VyrnObject* object : objects) {
    const CZR_DoubleRect& one = (object->*box)();
    if (one == CZR_DoubleRect{}) continue;
    if (!found || !ZR_IsFinite(all)) {
      all = one;
    } else if (ZR_IsFinite(one)) {
      all.Include(one);
    }
    found = true;
    if (which == CZR_VyrnSelection::Boxes::FirstOnly) break;
  }
  return all;
}

CZR_DoubleRect CZR_VyrnSelection::GetBounds(Boxes which) const {
  return UniteBoxes(m_objects, which, &CZR_VyrnObject::GetBounds);
}

CZR_DoubleRect CZR_VyrnSelection::GetVisualBounds(Boxes which) const {
  return UniteBoxes(m_objects, which, &CZR_VyrnObject::GetVisualBounds);
}

CZR_DoubleRect CZR_VyrnSelection::GetBoundsInches() const {
  const auto [left, top, right, bottom] = GetBounds();
  return {left / kUnitsPerInch, top / kUnitsPerInch, right / kUnitsPerInch, bottom / kUnitsPerInch};
}

Point CZR_VyrnSelection::GetPosition() const {
  const CZR_DoubleRect box = GetBoundsInches();
  return {box.left, box.top};
}

Point CZR_VyrnSelection::GetSize() const {
  const CZR_DoubleRect box = GetBoundsInches();
  return {box.Width(), box.Height()};
}

Point CZR_VyrnSelection::GetCenter() const { return GetBoundsInches().Center(); }

void CZR_VyrnSelection::Move(double dx, double dy) {
  ForEach([&](CZR_VyrnObject& object) { ZR_Move(object, dx, dy); });
}

// Gives the matrices of groups to their members. The steps of a drag start from the matrices that it has saved, which
// must stay as they are.
void CZR_VyrnSelection::FlattenUnlessDragged() {
  if (!m_transformSaved) ApplyIdentityTransform(TransformFlags::None);
}

void CZR_VyrnSelection::SetPosition(double x, double y) {
  FlattenUnlessDragged();
  const Point from = GetPosition();
  Move(x - from.x, y - from.y);
}

void CZR_VyrnSelection::Nudge(double dx, double dy) {
  FlattenUnlessDragged();
  Move(dx, dy);  // by a way, not to a place: an object that is nowhere must not take the others along
}

void CZR_VyrnSelection::SetSize(Sizing how, double width, double height) {
  FlattenUnlessDragged();
  const Point now = GetSize();
  const bool hasWidth = now.x > kMeasurable, hasHeight = now.y > kMeasurable;
  // In proportion, the height follows from a new width, and the width only if that has not changed.
  if (how.keepProportions && width != now.x) {
    if (hasWidth) height = width * now.y / now.x;
  } else if (how.keepProportions && hasHeight) {
    width = height * now.x / now.y;
  }
  const CZR_Matrix stretch =
      ZR_LeaveRoomForShadows(*this, CZR_Matrix::Scaling(hasWidth ? width / now.x : 1, hasHeight ? height / now.y : 1));
  const double sx = stretch.m[0][0], sy = stretch.m[1][1];
  ForEach([&](CZR_VyrnObject& object) {
    ZR_Scale(object, sx, sy);
    ZR_ScaleStrokeWidth(object, (sx + sy) * 0.5, how.scaleStroke);
  });
}

void CZR_VyrnSelection::Rotate(double degrees) {
  ForEach([&](CZR_VyrnObject& object) { ZR_RotateAboutOrigin(object, degrees, degrees); });
}

void CZR_VyrnSelection::RotateSkew(double degreesX, double degreesY) {
  if (CZR_VyrnObject* single = GetSingle()) return ZR_RotateSkew(*single, degreesX, degreesY);
  ForEach([&](CZR_VyrnObject& object) { ZR_RotateAboutOrigin(object, degreesX, degreesY); });
}

void CZR_VyrnSelection::FlipHorizontal(std::optional<double> axis) {
  FlattenGroupMatrices();
  ForEach([&](CZR_VyrnObject& object) { ZR_FlipHorizontal(object, axis); });
}

void CZR_VyrnSelection::FlipVertical(std::optional<double> axis) {
  FlattenGroupMatrices();
  ForEach([&](CZR_VyrnObject& object) { ZR_FlipVertical(object, axis); });
}

void CZR_VyrnSelection::MapPoints(const std::function<Point(Point)>& map, TransformFlags flags) {
  ForEach([&](CZR_VyrnObject& object) { object.MapPoints(map, flags); });
}

void CZR_VyrnSelection::ApplyIdentityTransform(TransformFlags flags) {
  for (CZR_VyrnObject* top : ZR_GetTopObjects(m_objects)) top->ApplyMatrix({}, flags);
}

void CZR_VyrnSelection::FlattenGroupMatrices() {
  for (CZR_VyrnObject* top : ZR_GetTopObjects(m_objects)) top->FlattenGroupMatrix();
}

void CZR_VyrnSelection::SaveTransformState() {
  m_transformSaved = true;
  ForEach([](CZR_VyrnObject& object) { object.SaveTransformState(); });
}

void CZR_VyrnSelection::RestoreTransformState() {
  ForEach([](CZR_VyrnObject& object) { object.RestoreTransformState(); });
}
