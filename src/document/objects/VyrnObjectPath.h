// Measures along the outline that carries a text. Make a new one after each change of the outline.
#pragma once

#include <optional>
#include <vector>

#include "geometry/Matrix.h"

class CZR_VyrnPathList;

// Points and distances have 96 units an inch.
class CZR_VyrnObjectPath {
 public:
  struct Place {
    Point at, direction;  // the direction has the length 1
  };

  // A polyline along the first path of an outline, whose original positions the matrix maps.
  CZR_VyrnObjectPath(const CZR_VyrnPathList& outline, const CZR_Matrix& matrix);

  bool HasLength() const { return m_corners.size() > 1; }
  double FindDistanceOfPoint(Point at) const;  // from the start of the path to its point that is nearest
  double GetLength() const { return HasLength() ? m_distances.back() : 0; }
  bool IsClosed() const { return m_isClosed; }
  // On a closed path distances go round and round. On an open one, letters without room have always been put a unit
  // before its end. A path without length goes on to the right.
  Place GetPointAtDistance(double distance) const;

 private:
  std::vector<Point> m_corners;     // no point is the same as the next
  std::vector<double> m_distances;  // the way along the path to each corner
  bool m_isClosed = false;
};
