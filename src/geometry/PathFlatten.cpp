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
    const bool isHopeless = longest - shortest > 4 * step;  // two more halvings would not make them agree
    if (isHopeless || count == 4) break;
    for (int i = count - 1; i >= 0; --i) std::tie(pieces[2 * i], pieces[2 * i + 1]) = pieces[i].Split(0.5);
  }
  return std::floor(curve.GetLength() * kRounding / step);
}

// A polyline that grows along a path.
struct Sampler {
  const FlattenOptions& options;
  bool samplesAll;  // also curves that are lines
  std::vector<Point> points{};
  Point last{};

  void Add(Point at) {
    last = at;
    points.push_back(at * options.factor);
  }
  void AddIfApart(Point at) {
    if (std::abs(at.x - last.x) > options.apart || std::abs(at.y - last.y) > options.apart) Add(at);
  }

  void AddLine(Point end) {
    const double length = ZR_Distance(last, end);
    if (!options.splitLines || !(length > options.step)) return AddIfApart(end);
    const Point start = last;
    const double step = std::max(options.step, length / kMostSteps);
    constexpr double kRounding = 1 - 1e-9;  // no doubled end
    for (double k = 1; k * step < length * kRounding; ++k) Add(ZR_Lerp(start, end, k * step / length));
    Add(end);  // however close to the last step: corners stay in place
  }

  void AddCurve(Point control1, Point control2, Point end) {
    const CZR_CubicBezier curve{last, control1, control2, end};
    if (curve.HasRetractedHandles() && !samplesAll) return AddIfApart(end);
    const double steps = std::min(CountSteps(curve, options.step), kMostSteps);
    const Point c = (control1 - curve.start) * 3, b = (control2 - control1) * 3 - c, a = end - curve.start - c - b;
    for (double k = 1; k < steps; ++k) {
      const double t = k / steps;
      AddIfApart(curve.start + (c + (b + a * t) * t) * t);
    }
    AddIfApart(end);
  }
};

std::vector<Point> Sample(const CZR_VyrnPath& path, const FlattenOptions& options, bool samplesAll) {
  const CZR_VyrnPathPoint* first = path.GetAnchor(0);
  if (!first) return {};
  const auto at = options.originals ? &CZR_VyrnPathPoint::original : &CZR_VyrnPathPoint::position;
  Sampler sampler{options, samplesAll};
  sampler.points.reserve(path.GetPointCount() + 1);
  sampler.Add(first->*at);
  for (const auto& [start, control1, control2, end] : path.GetSegments()) {
    if (control1) {
      sampler.AddCurve(control1->*at, control2->*at, end->*at);
    } else {
      sampler.AddLine(end->*at);
    }
  }
  std::vector<Point>& points = sampler.points;
  // The last node may have been left out, as too near to the point before: a closed path still ends exactly there.
  if (path.IsClosed() && points.size() > 2) points.back() = path.GetPoints().back()->*at * options.factor;
  return std::move(points);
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
  for (const PathSegment& segment : GetSegments()) {
    length += segment.IsCurve() ? segment.GetCurve().GetLength()
                                : ZR_Distance(segment.start->position, segment.end->position);
  }
  return length;
}
