// The point of a curve nearest to another: where the line to it meets the curve at a right angle, or an end. The curve
// times its derivative is a polynomial of the fifth degree, kept as a Bezier curve, whose controls tell its roots
// apart.
#include <array>
#include <cmath>

#include "geometry/bezier/CubicBezier.h"

namespace {

using Quintic = std::array<double, 6>;

// The controls of the polynomial that is 0 where the line to the point meets the curve at a right angle. Each is a sum
// of products of a control of the curve and one of its derivative, with the weights of such products.
Quintic RightAngles(const CZR_CubicBezier& curve, Point point) {
  const std::array to{curve.start - point, curve.control1 - point, curve.control2 - point, curve.end - point};
  constexpr double kWeights[3][4] = {{1, 0.6, 0.3, 0.1}, {0.4, 0.6, 0.6, 0.4}, {0.1, 0.3, 0.6, 1}};
  Quintic result{};
  for (int j = 0; j < 3; ++j) {
    for (int i = 0; i < 4; ++i) result[i + j] += 3 * ZR_Dot(to[j + 1] - to[j], to[i]) * kWeights[j][i];
  }
  return result;
}

int SignChanges(const Quintic& controls) {
  int changes = 0;
  for (int i = 1; i < 6; ++i) changes += (controls[i - 1] < 0) != (controls[i] < 0);
  return changes;
}

std::array<Quintic, 2> Split(Quintic controls, double t) {
  std::array<Quintic, 2> halves;
  for (int level = 0; level < 6; ++level) {
    halves[0][level] = controls[0];
    halves[1][5 - level] = controls[5 - level];
    for (int i = 0; i < 5 - level; ++i) controls[i] += t * (controls[i + 1] - controls[i]);
  }
  return halves;
}

struct Value {
  double value, slope;
};

Value ValueAt(Quintic controls, double t) {
  for (int count = 5; count > 1; --count) {
    for (int i = 0; i < count; ++i) controls[i] += t * (controls[i + 1] - controls[i]);
  }
  const double slope = controls[1] - controls[0];
  return {controls[0] + t * slope, 5 * slope};
}

// The one root, where the signs at the ends differ: Newton's steps, and halving where they lead away.
double FindRoot(const Quintic& controls) {
  double low = 0, high = 1, t = 0.5;
  for (int step = 0; step < 100; ++step) {
    const auto [value, slope] = ValueAt(controls, t);
    const bool isBeforeRoot = (value < 0) == (controls[0] < 0);
    if (isBeforeRoot) {
      low = t;
    } else {
      high = t;
    }
    double next = t - value / slope;
    if (!(next > low && next < high)) next = (low + high) / 2;
    if (std::abs(next - t) < 1e-15) return next;
    t = next;
  }
  return t;
}

// The signs of the controls change at least as often as there are roots: with one change there is exactly one.
template <class Visit>
void ForEachRoot(const Quintic& controls, double from, double to, Visit visit) {
  const int changes = SignChanges(controls);
  if (changes == 0) return;
  if (changes == 1) return visit(from + (to - from) * FindRoot(controls));
  const double middle = (from + to) / 2;
  if (to - from < 1e-12) return visit(middle);
  const auto halves = Split(controls, 0.5);
  ForEachRoot(halves[0], from, middle, visit);
  ForEachRoot(halves[1], middle, to, visit);
}

}  // namespace

CurvePoint CZR_CubicBezier::NearestPoint(Point point) const {
  CurvePoint best{0, start};
  double bestDistance = ZR_Dot(start - point, start - point);
  const auto offer = [&](double t) {
    const Point candidate = PointAt(t);
    const double distance = ZR_Dot(candidate - point, candidate - point);
    if (distance >= bestDistance) return;
    best = {t, candidate};
    bestDistance = distance;
  };
  ForEachRoot(RightAngles(*this, point), 0, 1, offer);
  offer(1);
  return best;
}

double CZR_CubicBezier::NewtonNearestStep(Point point, double t) const {
  const Point away = PointAt(t) - point, first = DerivativeAt(t);
  const Point second = ZR_Lerp(start - control1 * 2 + control2, control1 - control2 * 2 + end, t) * 6;
  const double denominator = ZR_Dot(first, first) + ZR_Dot(away, second);
  return denominator == 0 ? t : t - ZR_Dot(away, first) / denominator;
}
