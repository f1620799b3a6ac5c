// Smooths a drawn stroke: as few curves as stay near it, from its first position to its last. Its corners stay corners.
#pragma once

#include <memory>
#include <span>

#include "geometry/VyrnPath.h"

// `tolerance` is the largest squared distance between stroke and curves. Null for no positions.
std::unique_ptr<CZR_VyrnPath> ZR_FitBezierChain(std::span<const Point> points, double tolerance);
