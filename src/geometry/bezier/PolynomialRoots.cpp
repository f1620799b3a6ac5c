#include "geometry/bezier/PolynomialRoots.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double kTolerance = 1e-8;

// Without the loss of digits that the school formula has where the first power outweighs the second.
PolynomialRoots SolveQuadratic(double c, double b, double a) {
  PolynomialRoots roots;
  const double discriminant = b * b - 4 * a * c;
  if (discriminant < 0) return roots;
  if (discriminant == 0) {
    roots.Add(-b / (2 * a));
    return roots;
  }
  const double q = -(b + std::copysign(std::sqrt(discriminant), b)) / 2;
  const double positive = b > 0 ? c / q : q / a;  // the root that has +√ in the school formula
  const double negative = b > 0 ? q / a : c / q;
  roots.Add(positive);
  roots.Add(negative);
  return roots;
}

// Newton's steps towards the outermost root, from beyond it; what remains is a quadratic. Unlike Cardano's formulas
// this (W. Kahan's way) loses no digits where roots lie close together, or where the third power hardly counts.
PolynomialRoots SolveCubic(double c0, double c1, double c2, double c3) {
  double value = 0, slope = 0, b = 0, c = 0;  // c3 x² + b x + c remains
  const auto evaluate = [&](double x) {
    b = c3 * x + c2;
    c = b * x + c1;
    slope = (c3 * x + b) * x + c;
    value = c * x + c0;
  };
  double root = -c2 / c3 / 3;  // amid the roots
  evaluate(root);
  const double side = value / c3 < 0 ? 1 : -1;  // where the outermost root lies from there
  double reach = std::cbrt(std::abs(value / c3));
  // No root lies farther off. The number is the root of x³ = x + 1.
  if (slope / c3 < 0) reach = 1.324718 * std::max(reach, std::sqrt(-slope / c3));
  double next = root + side * reach;
  if (next != root) {
    for (int step = 0; step == 0 || (step < 200 && side * next < side * root); ++step) {
      root = next;
      evaluate(root);
      if (slope != 0) next = root - value / slope;
    }
    // Beside a large root, the quadratic is more exact when it is computed from c0 on.
    if (std::abs(c3) * root * root > std::abs(c0 / root)) {
      c = -c0 / root;
      b = (c - c1) / root;
    }
  }
  PolynomialRoots roots;
  roots.Add(root);
  for (const double other : SolveQuadratic(c, b, c3)) roots.Add(other);
  return roots;
}

}  // namespace

PolynomialRoots ZR_SolvePolynomial(std::span<const double> c) {
  while (!c.empty() && std::abs(c.back()) <= kTolerance) c = c.first(c.size() - 1);
  PolynomialRoots roots;
  if (c.size() == 2) roots.Add(-c[0] / c[1]);
  if (c.size() == 3) return SolveQuadratic(c[0], c[1], c[2]);
  if (c.size() == 4) return SolveCubic(c[0], c[1], c[2], c[3]);
  return roots;
}
