#include "geometry/Projective.h"

#include "geometry/Lines.h"

std::optional<CZR_Matrix> ZR_MapBoxOnto(const CZR_DoubleRect& box, const Quadrilateral& corners,
                                        const CZR_DoubleRect& used) {
  constexpr double kFlat = 1e-6, kDeepest = 1000;  // how many times as far as the nearest point another may seem
  const Point origin = corners[0], across = corners[1] - origin, down = corners[3] - origin, far = corners[2] - origin;
  const double area = ZR_Cross(across, down);
  if (!(box.Width() > kFlat && box.Height() > kFlat && area > 0)) return std::nullopt;
  // The far corner, counted in the two sides that meet at the first: 1, 1 for a parallelogram. It must lie beyond the
  // line between its neighbours, or the four corners are not convex.
  const double u = ZR_Cross(far, down) / area, v = ZR_Cross(across, far) / area, beyond = u + v - 1;
  if (!(beyond > 0)) return std::nullopt;

  CZR_Matrix map = CZR_Matrix::Translation(-box.left, -box.top);
  map.Scale(1 / box.Width(), 1 / box.Height());
  // Takes 0,0 and 1,0 and 0,1 to themselves, and 1,1 to u,v: these four places determine it.
  map.Concat({{{u / beyond, 0, u / beyond - 1}, {0, v / beyond, v / beyond - 1}, {0, 0, 1}}});
  map.Concat(CZR_Matrix::Affine(across.x, across.y, down.x, down.y, origin.x, origin.y));

  std::array<double, 4> depths;
  std::ranges::transform(ZR_CornersOf(used), depths.begin(),
                         [&](Point at) { return at.x * map.m[0][2] + at.y * map.m[1][2] + map.m[2][2]; });
  const auto [nearest, furthest] = std::ranges::minmax(depths);
  return nearest > 0 && furthest < nearest * kDeepest ? std::optional(map) : std::nullopt;
}
