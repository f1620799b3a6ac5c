#include "geometry/Matrix.h"

#include <cmath>
#include <ranges>

#include "geometry/PageUnits.h"

CZR_Matrix CZR_Matrix::Multiply(const CZR_Matrix& first, const CZR_Matrix& second) {
  CZR_Matrix out;
  for (int row = 0; row < 3; ++row) {
    for (int column = 0; column < 3; ++column) {
      out.m[row][column] = first.m[row][0] * second.m[0][column] + first.m[row][1] * second.m[1][column] +
                           first.m[row][2] * second.m[2][column];
    }
  }
  return out;
}

CZR_Matrix CZR_Matrix::Rotation(double degrees) {
  const double sine = std::sin(degrees * kDegree);
  const double cosine = std::cos(degrees * kDegree);
  return Affine(cosine, -sine, sine, cosine, 0, 0);
}

void CZR_Matrix::RotateAbout(double degrees, Point center) {
  Translate(-center.x, -center.y);
  Rotate(degrees);
  Translate(center.x, center.y);
}

void CZR_Matrix::SkewX(double degrees) { Concat(Affine(1, 0, std::tan(degrees * kDegree), 1, 0, 0)); }

void CZR_Matrix::SkewY(double degrees) { Concat(Affine(1, std::tan(degrees * kDegree), 0, 1, 0, 0)); }

bool CZR_Matrix::Invert() {
  const auto [a, b] = TransformVector({1, 0});
  const auto [c, d] = TransformVector({0, 1});
  const double determinant = GetDeterminant();
  // Measured against the matrix itself: a drawing may be made very small and come back.
  const double rounding = 1e-14 * (std::abs(a * d) + std::abs(b * c));
  if (!std::isnormal(determinant) || std::abs(determinant) <= rounding) return false;
  const double e = m[2][0];
  const double f = m[2][1];
  *this = Affine(d / determinant, -b / determinant, -c / determinant, a / determinant, 0, 0);
  const Point origin = TransformVector({e, f});
  m[2][0] = -origin.x;
  m[2][1] = -origin.y;
  return true;
}

CZR_Matrix CZR_Matrix::GetInverse() const {
  CZR_Matrix inverse = *this;
  return inverse.Invert() ? inverse : CZR_Matrix{};
}

CZR_Matrix CZR_MatrixStack::Compose() const {
  CZR_Matrix out;
  for (const CZR_Matrix& step : m_steps | std::views::reverse) out.Concat(step);
  return out;
}
