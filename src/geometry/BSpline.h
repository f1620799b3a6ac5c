// B-splines, as other programs' files have them. Both functions give nothing when the counts do not fit, the knots
// fall, or they span no range.
#pragma once

#include <vector>

#include "geometry/Point.h"

struct BSpline {
  int degree = 3;
  std::vector<Point> points{};
  std::vector<double> knots{};    // as many as points, and the degree, and one
  std::vector<double> weights{};  // of the points; one that is 0 or missing is 1
};

std::vector<Point> ZR_SampleSpline(const BSpline& spline, int stepsPerSpan);  // both ends included
// The start, then three points a curve. Only of the third degree; weights do not count.
std::vector<Point> ZR_SplineToCubics(const BSpline& spline);
