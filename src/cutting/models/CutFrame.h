// From the page to a device's steps, for one job: nothing of it is kept for the next.
#pragma once

#include "cutting/marks/RegMarkCorrection.h"
#include "geometry/PageUnits.h"

struct CutFrame {
  Point stepsPerInch{1016, 1016};
  Point mat{6, 6};        // inches: width and height, whatever the orientation
  bool isTurned = false;  // the job is sent at 90 degrees
  RegMarkCorrection correction{};
  Point (*axes)(const CutFrame& frame, Point steps) = nullptr;  // the model's; null: those of HPGL
  std::optional<CZR_Matrix> perspective{};                      // of inches; in place of the correction

  Point ToSteps(Point units) const {
    return {units.x / kUnitsPerInch * stepsPerInch.x, units.y / kUnitsPerInch * stepsPerInch.y};
  }
  Point TransformToDevice(
      Point units) const;  // to steps in the page's directions, corrected by the marks of a printed sheet
  Point FlipToDevice(Point steps) const;  // to the device's own axes
  Point FlipFromDevice(Point steps) const;
  bool SwapsAxes() const;  // the page's x is the device's y
  Point ToDevice(Point units) const { return FlipToDevice(TransformToDevice(units)); }
};
