// Outlines around points. They are rings: the last point is the first again. No points have no hull.
#pragma once

#include <vector>

#include "geometry/Point.h"

class CZR_VyrnProgress;

// The convex hull, from its leftmost point on; points on its edges are no corners.
std::vector<Point> ZR_ConvexHull(std::vector<Point> points);
// The convex hull, of which each edge at least as long as the concavity is bent in to a point near it, over and over.
// Empty when it is cancelled.
std::vector<Point> ZR_ConcaveHull(std::vector<Point> points, double concavity,
                                  const CZR_VyrnProgress* progress = nullptr);
