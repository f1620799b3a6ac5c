#include "geometry/bezier/PolynomialRoots.h"

#include <cmath>
#include <numbers>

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

// Cardano loses digits where roots lie close together; two steps bring them back.
double Polish(double root, double a0, double a1, double a2) {
  for (int step = 0; step < 2; ++step) {
    const double value = ((root + a2) * root + a1) * root + a0;
    const double slope = (3 * root + 2 * a2) * root + a1;
    const double next = root - value / slope;
    const double nextValue = ((next + a2) * next + a1) * next + a0;
    if (!(std::abs(nextValue) < std::abs(value))) break;
    root = next;
  }
  return root;
}

PolynomialRoots SolveCubic(double c0, double c1, double c2, double c3) {
  const double a0 = c0 / c3, a1 = c1 / c3, a2 = c2 / c3;
  const double p = (3 * a1 - a2 * a2) / 3;
  const double q = (27 * a0 + 2 * a2 * a2 * a2 - 9 * a1 * a2) / 27;
  const double square = q * q / 4, cube = p * p * p / 27, discriminant = square + cube;
  PolynomialRoots roots;
  const auto add = [&](double shifted) { roots.Add(Polish(shifted - a2 / 3, a0, a1, a2)); };
  if (std::abs(discriminant) <= 1e-14 * square) {  // what rounding leaves of a double root
    const double w = -std::cbrt(q / 2);
    add(2 * w);
    roots.Add(-w - a2 / 3);
  } else if (discriminant > 0) {
    const double root = std::sqrt(discriminant);
    add(std::cbrt(root - q / 2) + std::cbrt(-q / 2 - root));
  } else {
    const double angle = std::atan2(std::sqrt(-discriminant), -q / 2) / 3, m = std::sqrt(-p / 3);
    add(2 * m * std::cos(angle));
    add(-m * (std::numbers::sqrt3 * std::sin(angle) + std::cos(angle)));
    add(m * (std::numbers::sqrt3 * std::sin(angle) - std::cos(angle)));
  }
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
