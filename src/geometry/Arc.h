// Pieces of ellipses as cubic curves, a quarter turn at most each. Angles rise from the x axis towards the y axis.
#pragma once

#include <vector>

#include "geometry/bezier/CubicBezier.h"

struct Ellipse {
  Point center{}, radii{};
  double rotation = 0;  // of its own x axis; radians
};

// Radians on the circle that the ellipse was stretched from. The sweep may be negative, and a full turn at most.
std::vector<CZR_CubicBezier> ZR_ArcToCubics(const Ellipse& ellipse, double start, double sweep);

// A piece from one point to another. Radii that cannot reach grow. No curves: the points are one, or a radius is 0.
struct ArcBetween {
  Point from{}, to{}, radii{};
  double rotation = 0;  // radians
  bool large = false;   // the longer way
  bool rising = true;   // towards higher angles
};
std::vector<CZR_CubicBezier> ZR_ArcToCubics(const ArcBetween& arc);
