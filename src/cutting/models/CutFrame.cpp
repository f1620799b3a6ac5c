#include "cutting/models/CutFrame.h"

#include "geometry/PageUnits.h"

Point CutFrame::TransformToDevice(Point units) const {
  if (perspective) return ToSteps(ZR_PerspectiveMapPoint(*perspective, units * (1 / kUnitsPerInch)) * kUnitsPerInch);
  const bool isAtRest = correction.degrees == 0 && correction.scale == Point{1, 1} && correction.offset == Point{};
  return ToSteps(isAtRest ? units : correction.Apply(units * (1 / kUnitsPerInch)) * kUnitsPerInch);
}

Point CutFrame::FlipToDevice(Point steps) const {
  if (axes) return axes(*this, steps);
  if (!isTurned) return {stepsPerInch.x * mat.x - steps.x, steps.y};
  return {stepsPerInch.y * mat.x - steps.y, stepsPerInch.x * mat.y - steps.x};
}

Point CutFrame::FlipFromDevice(Point steps) const {
  const Point origin = FlipToDevice({}), x = FlipToDevice({1, 0}) - origin, y = FlipToDevice({0, 1}) - origin;
  return CZR_Matrix::Affine(x.x, x.y, y.x, y.y, origin.x, origin.y).GetInverse().TransformPoint(steps);
}

bool CutFrame::SwapsAxes() const {
  const Point alongY = FlipFromDevice({0, 1000}) - FlipFromDevice({});
  return std::abs(alongY.x) > std::abs(alongY.y);
}
