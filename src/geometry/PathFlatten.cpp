// Sub-paths as polylines, and their length.
#include <algorithm>
#include <cmath>
#include <tuple>

#include "geometry/VyrnPath.h"
#include "geometry/bezier/CubicBezier.h"

namespace {

constexpr double kMostSteps = 1 << 20;  // of one segment: a damaged drawing may be light years wide

// How many steps a curve is long. Its length lies between that of its chord and that of its control polygon; only
// where these disagree on the number, halves are looked at, and at last the curve is measured.
double CountSteps(const CZR_CubicBezier& curve, double step) {
  constexpr double kRounding = 1 + 1e-7;  // keeps 5.9999999 steps from being 5
  CZR_CubicBezier pieces[4] = {curve};
  for (int count = 1; count <= 4; count *= 2) {
    double shortest = 0, longest = 0;
    for (int i = 0; i < count; ++i) {
      const CZR_CubicBezier& piece = pieces[i];
      shortest += ZR_Distance(piece.start, piece.end);
      longest += ZR_Distance(piece.start, piece.control1) + ZR_Distance(piece.control1, piece.control2) +
                 ZR_Distance(piece.control2, piece.end);
    }
    const double steps = std::floor(shortest * kRounding / step);
    if (steps == std::floor(longest * kRounding / step)) return steps;
    if (longest - shortest > 4 * step || count == 4) break;
    for (int i = count - 1; i >= 0; --i) std::tie(pieces[2 * i], pieces[2 * i + 1]) = pieces[i].Split(0.5);
  }
  return std::floor(curve.GetLength() * kRounding / step);
}

class Flattener {
 public:
  Flattener(const FlattenOptions& options, std::vector<Point>& points, bool samplesAll)
      : m_options(options), m_points(points), m_samplesAll(samplesAll) {}

  void Start(Point at) { Emit(at); }

  void AddLine(Point end) {
    const double length = ZR_Distance(m_last, end);
    if (!m_options.splitLines || !(length > m_options.step)) return EmitIfApart(end);
    const Point start = m_last;
    const double step = std::max(m_options.step, length / kMostSteps);
    constexpr double kRounding = 1 - 1e-9;  // no doubled end
    for (double k = 1; k * step < length * kRounding; ++k) Emit(ZR_Lerp(start, end, k * step / length));
    Emit(end);  // however close to the last step: corners stay in place
  }

  void AddCurve(const PathSegment& segment, Point CZR_VyrnPathPoint::*at) {
    const CZR_CubicBezier curve{m_last, segment.control1->*at, segment.control2->*at, segment.end->*at};
    if (curve.HasRetractedHandles() && !m_samplesAll) return EmitIfApart(curve.end);
    const double steps = std::min(CountSteps(curve, m_options.step), kMostSteps);
    const Point c = (curve.control1 - curve.start) * 3;
    const Point b = (curve.control2 - curve.control1) * 3 - c;
    const Point a = curve.end - curve.start - c - b;
    for (double k = 1; k < steps; ++k) {
      const double t = k / steps;
      EmitIfApart(curve.start + (c + (b + a * t) * t) * t);
    }
    EmitIfApart(curve.end);
  }

 private:
  void EmitIfApart(Point at) {
    if (std::abs(at.x - m_last.x) > m_options.apart || std::abs(at.y - m_last.y) > m_options.apart) Emit(at);
  }
  void Emit(Point at) {
    m_last = at;
    m_points.push_back(at * m_options.factor);
  }

  const FlattenOptions& m_options;
  std::vector<Point>& m_points;
  bool m_samplesAll;  // also curves that are lines
  Point m_last;
};

std::vector<Point> Sample(const CZR_VyrnPath& path, const FlattenOptions& options, bool samplesAll) {
  std::vector<Point> points;
  const CZR_VyrnPathPoint* first = path.GetAnchor(0);
  if (!first) return points;
  const auto at = options.originals ? &CZR_VyrnPathPoint::original : &CZR_VyrnPathPoint::position;
  points.reserve(path.GetPointCount() + 1);
  Flattener flattener(options, points, samplesAll);
  flattener.Start(first->*at);
  for (const PathSegment& segment : path.GetSegments()) {
    if (segment.IsCurve()) {
      flattener.AddCurve(segment, at);
    } else {
      flattener.AddLine(segment.end->*at);
    }
  }
  if (path.IsClosed() && points.size() > 2) points.back() = path.GetPoints().back()->*at * options.factor;
  return points;
}

}  // namespace

std::vector<Point> CZR_VyrnPath::Flatten(const FlattenOptions& options) const {
  return Sample(*this, options, options.originals);
}

void CZR_VyrnPath::FlattenInPlace(const FlattenOptions& options) {
  const std::vector<Point> outline = Flatten(options);
  DeletePoints();
  for (const Point& at : outline) AddPoint(at);
}

std::unique_ptr<CZR_VyrnPath> CZR_VyrnPath::Resample(const FlattenOptions& options) const {
  if (m_points.empty()) return nullptr;
  auto path = std::make_unique<CZR_VyrnPath>();
  for (const Point& at : Sample(*this, options, true)) path->AddPoint(at);
  path->m_closed = m_closed;
  path->kind = kind;
  return path;
}

double CZR_VyrnPath::GetLength() const {
  double length = 0;
  for (const auto& [start, control1, control2, end] : GetSegments()) {
    length += control1
                  ? CZR_CubicBezier{start->position, control1->position, control2->position, end->position}.GetLength()
                  : ZR_Distance(start->position, end->position);
  }
  return length;
}
