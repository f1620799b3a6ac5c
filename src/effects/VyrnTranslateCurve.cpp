#include "effects/VyrnTranslateCurve.h"

#include "geometry/VyrnPathList.h"
#include "geometry/bezier/CubicBezier.h"

namespace {

constexpr double kStep = 2;
constexpr double kReach = 200'000;    // some 50 m from the mat's corner
constexpr double kLongest = 600'000;  // units, for one mapped path: refitting takes time and memory by the length
constexpr int kDeepest = 20;          // a map may jump, and then no halving brings the ends together

bool IsWithinReach(Point at) { return std::abs(at.x) < kReach && std::abs(at.y) < kReach; }
double Blocks(Point a, Point b) { return std::abs(a.x - b.x) + std::abs(a.y - b.y); }

class CZR_VyrnTranslateCurve {
 public:
  CZR_VyrnTranslateCurve(const PointMap& map, CZR_VyrnPathList& target) : m_map(map), m_target(target) {}

  bool TranslateNodes(const CZR_VyrnPath& path) {
    const CZR_VyrnPathPoint* const first = path.GetAnchor(0);
    if (!first) return true;
    m_length = 0;
    m_last = MapPoint(first->position);
    m_target.MoveTo(PathEnd::Open, m_last.x, m_last.y);
    for (const auto& [start, control1, control2, end] : path.GetSegments()) {
      if (m_hasFailed || !IsWithinReach(end->position)) return false;
      if (control1)
        CurveTo({start->position, control1->position, control2->position, end->position}, 0);
      else
        LineTo(start->position, end->position);
    }
    if (!m_hasFailed) m_target.EndPath(path.IsClosed() ? PathEnd::Close : PathEnd::Open);
    return !m_hasFailed;
  }

 private:
  Point MapPoint(Point at) {
    const Point mapped = m_map(at);
    m_hasFailed |= !IsWithinReach(at) || !IsWithinReach(mapped);
    return mapped;
  }

  void Reach(Point mapped) {
    m_length += Blocks(std::exchange(m_last, mapped), mapped);
    m_hasFailed |= m_length > kLongest;
  }

  // A line is divided by its own length, whatever the map does.
  void LineTo(Point from, Point to) {
    int pieces = 1;
    for (double length = ZR_Distance(from, to); length >= kStep; length /= 2) pieces *= 2;
    for (int i = 1; i <= pieces && !m_hasFailed; ++i) {
      Reach(MapPoint(i == pieces ? to : ZR_Lerp(from, to, double(i) / pieces)));
      m_target.LineTo(m_last.x, m_last.y);
    }
  }

  // A curve is divided by the distance of its mapped ends. Those of a loop meet, so its handles count, too.
  void CurveTo(const CZR_CubicBezier& curve, int depth) {
    const Point end = MapPoint(curve.end);
    if (m_hasFailed) return;
    const bool isShort = Blocks(m_last, end) < kStep && Blocks(curve.start, curve.control1) < kStep &&
                         Blocks(curve.end, curve.control2) < kStep;
    if (!isShort && depth < kDeepest) {
      const auto [first, second] = curve.Split(0.5);
      CurveTo(first, depth + 1);
      return CurveTo(second, depth + 1);
    }
    const Point control1 = MapPoint(curve.control1), control2 = MapPoint(curve.control2);
    Reach(end);
    m_target.CurveTo(control1.x, control1.y, control2.x, control2.y, end.x, end.y);
  }

  const PointMap& m_map;
  CZR_VyrnPathList& m_target;
  Point m_last{};  // mapped
  double m_length = 0;
  bool m_hasFailed = false;
};

}  // namespace

bool ZR_IsWithinReach(const CZR_DoubleRect& box) {
  return IsWithinReach({box.left, box.top}) && IsWithinReach({box.right, box.bottom});
}

bool ZR_TranslatePaths(const CZR_VyrnPathList& source, const PointMap& map, CZR_VyrnPathList& target) {
  CZR_VyrnTranslateCurve translator(map, target);
  for (const auto& path : source.GetPaths()) {
    if (translator.TranslateNodes(*path)) continue;
    target.DetachCurrentPath();
    return false;
  }
  return true;
}
