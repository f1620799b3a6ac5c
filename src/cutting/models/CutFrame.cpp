#include "cutting/models/CutFrame.h"

Point CutFrame::TransformToDevice(Point units) const {
  const bool isAtRest = correction.degrees == 0 && correction.scale == Point{1, 1} && correction.offset == Point{};
  return ToSteps(isAtRest ? units : correction.Apply(units * (1. / 96)) * 96);
}

Point CutFrame::FlipToDevice(Point steps) const {
  if (axes) return axes(*this, steps);
  if (!isTurned) return {stepsPerInch.x * mat.x - steps.x, steps.y};
  return {stepsPerInch.x * mat.x - steps.y, stepsPerInch.y * mat.y - steps.x};
}
