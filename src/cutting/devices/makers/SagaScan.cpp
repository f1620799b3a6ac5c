#include "cutting/devices/makers/SagaScan.h"

#include "geometry/Lines.h"
#include "geometry/fitting/LineFit.h"

namespace {

// Points of an arm, or of a side of the sheet: x runs along it, and y across.
using Trace = std::vector<Point>;

struct Arm {
  bool runsAlongY;
  long start, length, across;  // the length has a sign
};

class ArmScan {
 public:
  ArmScan(const SagaScan& scan, const Arm& arm) : m_scan(scan), m_arm(arm) {}
  Trace Run();  // empty: it was not found

 private:
  using Hit = std::optional<Steps>;

  Hit Probe(long along, long from, long to) const;
  long Beyond(long along, double share) const { return long(double(along) + share * double(m_arm.length)); }
  static bool Agree(Steps one, Steps other) {
    return std::abs(one.x - other.x) <= 99 && std::abs(one.y - other.y) <= 199;
  }
  void Keep(Steps one, Steps other);
  Hit FindFirst();

  const SagaScan& m_scan;
  const Arm m_arm;
  Trace m_points;
};

ArmScan::Hit ArmScan::Probe(long along, long from, long to) const {
  const auto turn = [this](Steps at) { return m_arm.runsAlongY ? Steps{at.y, at.x} : at; };
  const Hit hit = m_scan.probe(turn({along, from}), turn({along, to}));
  return hit ? Hit(turn(*hit)) : std::nullopt;
}

// The two edges of a line, unless they are too far apart for one.
void ArmScan::Keep(Steps one, Steps other) {
  const Point a{double(one.x), double(one.y)}, b{double(other.x), double(other.y)};
  if (Agree(one, other) && ZR_Distance(a, b) < 1.5 * m_scan.lineWidth) m_points.push_back(ZR_MidPoint(a, b));
}

ArmScan::Hit ArmScan::FindFirst() {
  long along = m_arm.start;
  for (int attempt = 0; attempt < 4; ++attempt) {
    along = Beyond(along, 0.2);
    const Hit one = Probe(along, m_arm.across + 400, m_arm.across - 400);
    const Hit other = Probe(along, m_arm.across - 300, m_arm.across + 200);
    if (!one || !other) continue;
    if (Agree(*one, *other)) return Keep(*one, *other), one;
    if (!m_arm.runsAlongY) break;
  }
  return std::nullopt;
}

Trace ArmScan::Run() {
  const Hit first = FindFirst();
  if (!first) return {};
  long along = first->x;
  const auto fromAbove = [&] { return Probe(along, first->y + 300, first->y - 300); };
  for (int further = 0; further < 2; ++further) {
    along = Beyond(along, 0.3);
    Hit one = fromAbove();
    const bool isPastEnd = !one;
    if (isPastEnd) along = Beyond(along, -0.15), one = fromAbove();
    const Hit other = Probe(along, first->y - 300, first->y + 200);
    if (one && other) Keep(*one, *other);
    if (!other && !isPastEnd) break;
  }
  const bool canBeFitted = std::ranges::adjacent_find(m_points, std::not_equal_to(), &Point::x) != m_points.end();
  return canBeFitted ? m_points : Trace();
}

// As y = slope * x + height.
struct Line {
  double slope, height;
};

Line Fit(Trace trace) {
  std::ranges::sort(trace, {}, &Point::x);
  const std::vector<double> ys = ZR_FitLine(trace);
  const double slope = (ys.back() - ys.front()) / (trace.back().x - trace.front().x);
  return {slope, ys.front() - slope * trace.front().x};
}

}  // namespace

std::optional<std::array<Point, 4>> ZR_ScanSagaMarks(const SagaScan& scan) {
  constexpr std::pair<bool, bool> kMarks[] = {
      {false, false}, {true, false}, {true, true}, {false, true}};  // far in x, y
  Trace alongX[2], alongY[2];                                       // near, far
  const auto scanMark = [&](std::pair<bool, bool> mark) -> std::size_t {
    const auto [isFarX, isFarY] = mark;
    const Steps at{isFarX ? scan.apart.x : 0, isFarY ? scan.apart.y : 0};
    const auto arm = long(scan.armLength);
    const Trace first = ArmScan(scan, {true, at.y, isFarY ? -arm : arm, at.x}).Run();
    const Trace second = first.empty() ? first : ArmScan(scan, {false, at.x, isFarX ? -arm : arm, at.y}).Run();
    std::ranges::copy(first, std::back_inserter(alongY[isFarX]));
    std::ranges::copy(second, std::back_inserter(alongX[isFarY]));
    return second.empty() ? 0 : first.size() + second.size();
  };
  const std::size_t ofFirst = scanMark(kMarks[0]);
  if (ofFirst == 0 || !std::ranges::all_of(std::span(kMarks).subspan(1), scanMark)) return std::nullopt;
  if (ofFirst < 6 && scanMark(kMarks[0]) == 0) return std::nullopt;

  std::array<Point, 4> corners;
  for (std::size_t i = 0; const auto& [isFarX, isFarY] : kMarks) {
    const Line level = Fit(alongX[isFarY]), upright = Fit(alongY[isFarX]);
    const double x = (upright.slope * level.height + upright.height) / (1 - upright.slope * level.slope);
    if (!std::isfinite(x)) return std::nullopt;
    corners[i++] = {x, level.slope * x + level.height};
  }
  return corners;
}
