#include "geometry/fitting/Biarc.h"

#include <numbers>

namespace {

using Segment = ZR_BiarcSegment;
using std::numbers::pi;

constexpr double kTolerance = 0.001;                   // of angles in radians, and of cosines
constexpr double kShortChord = 10, kLargestError = 1;  // units
constexpr int kDeepest = 4;                            // halvings: 16 parts of two arcs each

Point UnitOf(Point vector) { return vector == Point{} ? vector : vector * (1 / ZR_Length(vector)); }
double AngleOf(Point vector) { return std::atan2(vector.y, vector.x); }
double Modulo(double value, double period) { return value - std::floor(value / period) * period; }
double LengthOf(const Segment& arc) { return ZR_Distance(arc.center, arc.start) * std::abs(arc.sweep); }

// An arc whose tangents at both ends meet in the corner.
std::optional<Segment> ArcFromTangents(Point start, Point corner, Point end) {
  const Point middle = ZR_MidPoint(start, end);
  const double height = ZR_Distance(middle, corner);
  if (height == 0) return std::nullopt;
  const Point center = middle - UnitOf(corner - middle) * (ZR_Dot(middle - start, middle - start) / height);
  if (!ZR_IsNear(center, {}, 1e6) || ZR_Distance(center, start) < 0.01) return std::nullopt;
  const auto turn = [&](Point to) { return Modulo(AngleOf(to - center) - AngleOf(start - center), 2 * pi); };
  return Segment{start, end, center, turn(corner) > turn(end) ? turn(end) - 2 * pi : turn(end)};
}

double DistanceToArc(Point at, const Segment& arc) {
  const double turn = AngleOf(at - arc.center) - AngleOf(arc.start - arc.center);
  if (Modulo(arc.sweep < 0 ? -turn : turn, 2 * pi) <= std::abs(arc.sweep) + kTolerance) {
    return std::abs(ZR_Distance(at, arc.center) - ZR_Distance(arc.start, arc.center));
  }
  return std::min(ZR_Distance(at, arc.start), ZR_Distance(at, arc.end));
}

double MaxError(const CZR_CubicBezier& curve, const Segment& first, const Segment& second) {
  double most = 0, before = -1;
  for (int count = 10; count <= 80 && most - before > 0.01; count *= 2) {
    before = most;
    for (int i = 0; i <= count; ++i) {
      const Point at = curve.PointAt(double(i) / count);
      most = std::max(most, std::min(DistanceToArc(at, first), DistanceToArc(at, second)));
    }
  }
  return most;
}

class Fitter {
 public:
  struct Span {
    CZR_CubicBezier curve;
    int depth = 0;
    double t0 = 0, t1 = 1;
  };

  explicit Fitter(BiarcMode mode) : m_isPrecise(mode == BiarcMode::Precise), m_epsilon(m_isPrecise ? 0.001 : 0.1) {}

  // Adds arcs and lines that follow a part of the curve. False: none do.
  bool Fit(const Span& span) {
    const Tangents tangents = TangentsOf(span.curve);
    if (IsStraight(span.curve, tangents)) return AddLine(span);
    const Point back = span.curve.start - span.curve.end;
    if (back == Point{}) return Halve(span);

    // Each arc has its corner on the tangent of one end: the first r d away from it, the second d. The arcs meet
    // smoothly where the corners are r d + d apart.
    const double r = tangents.ratio, a = 2 * r * (ZR_Dot(tangents.start, tangents.end) - 1);
    const double b = 2 * ZR_Dot(back, tangents.start * r + tangents.end), c = ZR_Dot(back, back);
    double d = 0;
    if (std::abs(a) < 1e-10) {
      if (b == 0) return Halve(span);
      d = -c / b;
    } else {
      const double discriminant = b * b - 4 * a * c;
      // The arcs need a d above 0. c / a is the product of both solutions: below 0, just one of them is positive.
      if (!(discriminant >= 0) || c / a > 0) return false;
      d = std::max((-b - std::sqrt(discriminant)) / (2 * a), (-b + std::sqrt(discriminant)) / (2 * a));
    }
    const Point corner0 = span.curve.start + tangents.start * (r * d), corner1 = span.curve.end - tangents.end * d;
    return FitArcs(span, corner0, corner1, ZR_Lerp(corner0, corner1, r / (1 + r)));
  }

  std::vector<Segment> segments;

 private:
  struct Tangents {
    Point start, end;
    double ratio;  // of the handles
  };

  Tangents TangentsOf(const CZR_CubicBezier& curve) const {
    const auto& [p0, p1, p2, p3] = curve;
    const double h0 = ZR_Distance(p0, p1), h1 = ZR_Distance(p2, p3), half = ZR_Distance(p0, p3) / 2;
    if (h1 < m_epsilon) return {UnitOf(p1 - p0), UnitOf(p3 - p1), h0 / half};
    if (h0 < m_epsilon) return {UnitOf(p2 - p0), UnitOf(p3 - p2), half / h1};
    return {UnitOf(p1 - p0), UnitOf(p3 - p2), h0 / h1};
  }

  bool IsStraight(const CZR_CubicBezier& curve, const Tangents& tangents) const {
    const auto& [p0, p1, p2, p3] = curve;
    const double handle = std::max(ZR_Distance(p0, p1), ZR_Distance(p2, p3)), chord = ZR_Distance(p0, p3);
    if ((chord < kShortChord && handle < chord / 4) || handle < m_epsilon) return true;
    if (std::abs(std::remainder(AngleOf(p1 - p0) - AngleOf(p3 - p2), pi)) >= kTolerance) return false;
    return chord < m_epsilon || tangents.start == Point{} || tangents.end == Point{} ||
           1 - std::abs(ZR_Dot(tangents.start, p0 - p3)) / chord < kTolerance;
  }

  bool FitArcs(const Span& span, Point corner0, Point corner1, Point junction) {
    std::optional<Segment> first = ArcFromTangents(span.curve.start, corner0, junction);
    std::optional<Segment> second = ArcFromTangents(junction, corner1, span.curve.end);
    if (!first || !second) return AddLine(span);
    if (span.depth < kDeepest && MaxError(span.curve, *first, *second) > kLargestError) return Halve(span);
    const double share = LengthOf(*second) == 0 ? 1 : LengthOf(*first) / (LengthOf(*first) + LengthOf(*second));
    first->t0 = span.t0;
    first->t1 = second->t0 = std::lerp(span.t0, span.t1, share);
    second->t1 = span.t1;
    for (Segment arc : {*first, *second}) {
      if (!m_isPrecise && ZR_Distance(arc.start, arc.end) < kShortChord) {  // a line will do
        arc.center = {};
        arc.sweep = 0;
      }
      segments.push_back(arc);
    }
    return true;
  }

  bool Halve(const Span& span) {
    if (span.depth >= kDeepest) return AddLine(span);
    const auto [first, second] = span.curve.Split(0.5);
    const double length = first.GetLength(), all = length + second.GetLength();
    const double middle = std::lerp(span.t0, span.t1, all > 0 ? length / all : 0);
    return Fit({first, span.depth + 1, span.t0, middle}) && Fit({second, span.depth + 1, middle, span.t1});
  }

  bool AddLine(const Span& span) {
    segments.push_back({.start = span.curve.start, .end = span.curve.end, .t0 = span.t0, .t1 = span.t1});
    return true;
  }

  bool m_isPrecise;
  double m_epsilon;  // a shorter handle is none
};

}  // namespace

std::optional<std::vector<ZR_BiarcSegment>> ZR_FitBiarcs(const CZR_CubicBezier& curve, BiarcMode mode) {
  Fitter fitter(mode);
  return fitter.Fit({curve}) ? std::optional(std::move(fitter.segments)) : std::nullopt;
}
