// Moving whole sub-paths.
#include <cmath>

#include "geometry/VyrnPath.h"

namespace {

double WithoutDust(double value) { return std::abs(value) < 1e-5 ? 0 : value; }

}  // namespace

void CZR_VyrnPath::Translate(double dx, double dy) {
  const Point by{dx, dy};
  for (CZR_VyrnPathPoint* node : m_points) {
    node->position = node->position + by;
    node->original = node->original + by;
  }
  for (CZR_DoubleRect* box : {&m_nodeBounds, &m_curveBounds}) {
    *box = {box->left + dx, box->top + dy, box->right + dx, box->bottom + dy};
  }
}

void CZR_VyrnPath::CommitPositions() {
  for (CZR_VyrnPathPoint* node : m_points) node->original = node->position;
}

void CZR_VyrnPath::TransformOriginals(const CZR_Matrix& matrix) {
  MapPoints([matrix](Point p) { return matrix.TransformPoint(p); });
  CommitPositions();
}

void CZR_VyrnPath::TransformFromOriginals(const CZR_Matrix& matrix) {
  MapPoints([matrix](Point p) {
    const Point at = matrix.TransformPoint(p);
    return Point{WithoutDust(at.x), WithoutDust(at.y)};
  });
}
