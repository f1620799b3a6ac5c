// From steps in the page's directions to a device's own axes; functions with a maker's name are for that maker's
// cutters, which count from a corner of their own. A turned page is as wide as the mat is high. Of cutters that take
// the mat sideways (see ModelTraits), it is the one that is not turned. A length of the mat is counted in the steps of
// the coordinate that is taken from it: a calibrated cutter has others along x than along y.
#pragma once

#include "cutting/models/CutFrame.h"

namespace Axes {

// From the top left of an upright page, to the right and down. On a horizontal mat, that page lies turned to the left.
inline Point Upright(const CutFrame& frame, Point at) {
  return frame.isTurned ? at : Point{frame.stepsPerInch.y * frame.mat.y - at.y, at.x};
}

// The same, but with the feed as x.
inline Point FeedFirst(const CutFrame& frame, Point at) {
  const Point upright = Upright(frame, at);
  return {upright.y, upright.x};
}

inline Point Roland(const CutFrame& frame, Point at) {
  const Point steps = frame.stepsPerInch, mat = frame.mat;
  return frame.isTurned ? Point{at.x, steps.y * mat.x - at.y} : Point{steps.y * mat.y - at.y, steps.x * mat.x - at.x};
}

inline Point KnkForce(const CutFrame& frame, Point at) {
  const Point steps = frame.stepsPerInch, mat = frame.mat;
  return frame.isTurned ? Point{steps.x * mat.y - at.x, steps.y * mat.x - at.y} : Point{at.y, steps.x * mat.x - at.x};
}

inline Point JanomeBottomLeft(const CutFrame& frame, Point at) {
  const Point steps = frame.stepsPerInch, mat = frame.mat;
  return frame.isTurned ? Point{steps.y * mat.x - at.y, at.x} : Point{steps.x * mat.x - at.x, steps.y * mat.y - at.y};
}

// For those that take the mat sideways.
inline Point Sideways(const CutFrame& frame, Point at) {
  return frame.isTurned ? Point{at.y, at.x} : Point{frame.stepsPerInch.x * frame.mat.y - at.x, at.y};
}

// For one that takes the mat sideways, too; its carriage is twelve inches wide, whatever the mat.
inline Point Pazzles(const CutFrame& frame, Point at) {
  return frame.isTurned ? Point{at.y, at.x} : Point{frame.stepsPerInch.x * 12 - at.x, at.y};
}

inline Point SidewaysFeedFirst(const CutFrame& frame, Point at) {
  return frame.isTurned ? Point{at.x, frame.stepsPerInch.y * frame.mat.y - at.y} : Point{at.y, at.x};
}

// The feed is x, which this cutter counts from 0 down.
inline Point Ecraft(const CutFrame& frame, Point at) {
  return frame.isTurned ? Point{at.y - frame.stepsPerInch.y * frame.mat.y, at.x} : Point{-at.x, at.y};
}

}  // namespace Axes
