// Turns a finely sampled outline into as few curves and lines as follow it within a tolerance.
#pragma once

#include <memory>
#include <span>

#include "geometry/VyrnPath.h"

// Null for fewer than two points. Segments end at points of the outline.
std::unique_ptr<CZR_VyrnPath> ZR_FitGreedily(std::span<const Point> points, double tolerance);
