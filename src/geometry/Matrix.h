// Affine and perspective maps of the plane. Points are row vectors: a step added later acts later.
#pragma once

#include <vector>

#include "geometry/Point.h"

class CZR_Matrix {
 public:
  double m[3][3] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};  // the translation is the third row

  static CZR_Matrix Multiply(const CZR_Matrix& first, const CZR_Matrix& second);
  static CZR_Matrix Translation(double tx, double ty) { return Affine(1, 0, 0, 1, tx, ty); }
  static CZR_Matrix Scaling(double sx, double sy) { return Affine(sx, 0, 0, sy, 0, 0); }
  static CZR_Matrix Rotation(double degrees);  // counter-clockwise on the screen
  // The six numbers of PostScript and PDF: x' = a x + c y + e, y' = b x + d y + f.
  static constexpr CZR_Matrix Affine(double a, double b, double c, double d, double e, double f) {
    return {{{a, b, 0}, {c, d, 0}, {e, f, 1}}};
  }

  bool IsIdentity() const { return *this == CZR_Matrix{}; }
  void Concat(const CZR_Matrix& next) { *this = Multiply(*this, next); }
  void Translate(double tx, double ty) { Concat(Translation(tx, ty)); }
  void Scale(double sx, double sy) { Concat(Scaling(sx, sy)); }
  void Rotate(double degrees) { Concat(Rotation(degrees)); }
  void RotateAbout(double degrees, Point center);
  void SkewX(double degrees);
  void SkewY(double degrees);

  constexpr Point TransformPoint(Point p) const {
    return {p.x * m[0][0] + p.y * m[1][0] + m[2][0], p.x * m[0][1] + p.y * m[1][1] + m[2][1]};
  }
  constexpr Point TransformVector(Point v) const {
    return {v.x * m[0][0] + v.y * m[1][0], v.x * m[0][1] + v.y * m[1][1]};
  }

  double GetDeterminant() const { return m[0][0] * m[1][1] - m[1][0] * m[0][1]; }
  bool Invert();                  // false, and unchanged: it maps the plane onto a line or a point
  CZR_Matrix GetInverse() const;  // the identity when there is none

  friend bool operator==(const CZR_Matrix&, const CZR_Matrix&) = default;
};

// The full 3 x 3 map. A point on the horizon gives infinite coordinates.
constexpr Point ZR_PerspectiveMapPoint(const CZR_Matrix& map, Point p) {
  const double w = p.x * map.m[0][2] + p.y * map.m[1][2] + map.m[2][2];
  const Point q = map.TransformPoint(p);
  return {q.x / w, q.y / w};
}

// Steps of a transform that is told from the outside in: the last one pushed acts first.
class CZR_MatrixStack {
 public:
  void Push(const CZR_Matrix& step) { m_steps.push_back(step); }
  void PushTranslate(double tx, double ty) { Push(CZR_Matrix::Translation(tx, ty)); }
  void PushScale(double sx, double sy) { Push(CZR_Matrix::Scaling(sx, sy)); }
  void PushRotate(double degrees) { Push(CZR_Matrix::Rotation(degrees)); }
  CZR_Matrix Compose() const;

 private:
  std::vector<CZR_Matrix> m_steps;
};
