// Smooths a drawn stroke: curves through its first and last position that pass near all others.
#pragma once

#include <memory>
#include <span>

#include "geometry/VyrnPath.h"

// `tolerance` is the largest squared distance of a position. Null for no positions.
std::unique_ptr<CZR_VyrnPath> ZR_FitBezierChain(std::span<const Point> points, double tolerance);
