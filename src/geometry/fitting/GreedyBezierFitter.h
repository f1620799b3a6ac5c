// Turns a finely sampled outline into as few curves and lines as follow it within a tolerance.
#pragma once

#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "geometry/VyrnPath.h"
#include "geometry/bezier/CubicBezier.h"

class CZR_GreedyBezierFitter {
 public:
  // Null for fewer than two points. Segments end at points of the outline.
  std::unique_ptr<CZR_VyrnPath> FitPoints(std::span<const Point> points, double tolerance);

 private:
  std::optional<CZR_CubicBezier> TryRun(std::size_t first, std::size_t last);

  std::span<const Point> m_points;
  double m_tolerance = 0;
  std::vector<double> m_lengths;  // from the first point to each
  std::vector<double> m_params;   // of the run being tried, from 0 to 1
};
