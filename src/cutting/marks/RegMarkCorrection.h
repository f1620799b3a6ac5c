// How a printed sheet lies on the cutter: shifted, stretched and turned against the design.
#pragma once

#include <array>
#include <optional>

#include "cutting/marks/Layouts.h"
#include "geometry/Matrix.h"

using Corners = std::array<Point, 4>;
enum Corner : std::size_t { TopLeft, TopRight, BottomRight, BottomLeft };  // their order, everywhere

// In inches. A new one changes nothing.
struct RegMarkCorrection {
  Point offset{}, scale{1, 1}, origin{};
  double degrees = 0;
  // For cutters that stretch the sheet between all four marks. None: no flat sheet looks like that from anywhere.
  std::optional<CZR_Matrix> perspective{};

  CZR_Matrix GetMatrix() const;
  Point Apply(Point inches) const { return GetMatrix().TransformPoint(inches); }
};

// The corners are in inches. None: they span nothing.
std::optional<RegMarkCorrection> ZR_Correct(CorrectionKind kind, const Corners& expected, const Corners& measured);
