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
  std::optional<CZR_Matrix> perspective{};  // for cutters that map all four marks; none: these lie in no such way

  CZR_Matrix GetMatrix() const;
  Point Apply(Point inches) const { return GetMatrix().TransformPoint(inches); }
};

// None: the corners span nothing.
std::optional<RegMarkCorrection> ZR_Correct(CorrectionKind kind, const Corners& expected, const Corners& measured);
