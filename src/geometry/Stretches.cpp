#include "geometry/Stretches.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "geometry/BoxTree.h"
#include "geometry/Boxes.h"

namespace {

constexpr double kStep = 1;   // units between the places that are asked for
constexpr double kLeast = 1;  // units

Point DirectionAt(const CZR_CubicBezier& curve, double t) {
  constexpr double kNothing = 1e-9;
  Point along = curve.DerivativeAt(t);
  if (ZR_Length(along) < kNothing) along = curve.end - curve.start;
  const double length = ZR_Length(along);
  return length < kNothing ? Point{1, 0} : along * (1 / length);
}

class Divider {
 public:
  Divider(const OutlineSegments& outline, double near, const KindOf& kindOf)
      : m_outline(outline), m_near(near), m_kindOf(kindOf) {}

  std::vector<Stretch> Divide() {
    double last = 0, sinceLast = kStep;
    for (std::size_t i = 0; i < m_outline.size(); ++i) {
      const double length = LengthOf(i), count = std::ceil(length / kStep);
      if (sinceLast += length; sinceLast < kStep) continue;
      sinceLast = 0;
      for (double k = 0; k < count; ++k) {
        const double at = double(i) + (k + 0.5) / count;
        const int kind = KindAt(at, m_near);
        if (m_found.empty()) m_found.push_back({0, 0, kind});
        if (m_found.back().kind != kind) {
          const double change = FindChange(last, at, m_found.back().kind, kind);
          m_found.back().to = change;
          m_found.push_back({change, change, kind});
        }
        last = at;
      }
    }
    if (!m_found.empty()) m_found.back().to = double(m_outline.size());
    return std::move(m_found);
  }

 private:
  // Chords are enough to tell how long it is.
  double LengthOf(std::size_t i) const {
    const CZR_CubicBezier& curve = m_outline[i].curve;
    if (!m_outline[i].isCurve) return ZR_Distance(curve.start, curve.end);
    return ZR_Distance(curve.start, curve.control1) + ZR_Distance(curve.control1, curve.control2) +
           ZR_Distance(curve.control2, curve.end);
  }

  int KindAt(double at, double near) const {
    const std::size_t i = std::min(std::size_t(at), m_outline.size() - 1);
    const CZR_CubicBezier& curve = m_outline[i].curve;
    return m_kindOf({curve.PointAt(at - double(i)), DirectionAt(curve, at - double(i)), near});
  }

  // Lines that cross are told apart more closely than those that run side by side.
  double FindChange(double from, double to, int before, int after) const {
    constexpr double kCloser = 0.05, kAtNode = 0.05;
    constexpr int kHalvings = 14;
    const double closer = m_near * kCloser;
    const double near = KindAt(from, closer) == before && KindAt(to, closer) == after ? closer : m_near;
    for (int i = 0; i < kHalvings; ++i) {
      const double middle = (from + to) / 2;
      (KindAt(middle, near) == before ? from : to) = middle;
    }
    const double node = std::round(to);
    const bool isAtNode = std::abs(to - node) * LengthOf(std::min(std::size_t(to), m_outline.size() - 1)) < kAtNode;
    return isAtNode ? node : to;
  }

  const OutlineSegments& m_outline;
  const double m_near;
  const KindOf& m_kindOf;
  std::vector<Stretch> m_found;
};

double LengthOf(const OutlineSegments& segments) {
  double length = 0;
  for (const auto& [curve, isCurve] : segments)
    length += isCurve ? curve.GetLength() : ZR_Distance(curve.start, curve.end);
  return length;
}

void MergeAlike(std::vector<Stretch>& all) {
  std::size_t kept = 0;
  for (const Stretch& each : all) {
    if (kept > 0 && all[kept - 1].kind == each.kind) {
      all[kept - 1].to = each.to;
    } else {
      all[kept++] = each;
    }
  }
  all.resize(kept);
}

void MoveEnd(OutlineSegment& segment, Point end) {
  if (!segment.isCurve) {
    segment = ZR_LineSegment(segment.curve.start, end);
    return;
  }
  segment.curve.control2 = segment.curve.control2 + end - segment.curve.end;
  segment.curve.end = end;
}

void Reverse(OutlineSegments& line) {
  std::ranges::reverse(line);
  for (OutlineSegment& segment : line) segment.curve = segment.curve.Reversed();
}

}  // namespace

std::vector<Stretch> ZR_FindStretches(const OutlineSegments& outline, bool isClosed, double near,
                                      const KindOf& kindOf) {
  std::vector<Stretch> all = Divider(outline, near, kindOf).Divide();
  const auto overStart = [&] {
    if (!isClosed || all.size() < 2 || all.front().kind != all.back().kind) return;
    all.back().to += all.front().to - all.front().from;
    all.erase(all.begin());
  };
  overStart();
  const auto isShort = [&](const Stretch& each) { return LengthOf(ZR_GetStretch(outline, each)) < kLeast; };
  while (all.size() > 1) {
    const auto found = std::ranges::find_if(all, isShort);
    if (found == all.end()) break;
    found->kind = found == all.begin() ? std::next(found)->kind : std::prev(found)->kind;
    MergeAlike(all);
    overStart();
  }
  return all;
}

OutlineSegments ZR_GetStretch(const OutlineSegments& outline, const Stretch& stretch) {
  constexpr double kNothing = 1e-6;
  OutlineSegments part;
  for (double at = stretch.from; at < stretch.to - kNothing;) {
    const double whole = std::floor(at + kNothing), next = std::min(whole + 1, stretch.to);
    const OutlineSegment& segment = outline[std::size_t(whole) % outline.size()];
    const double from = std::max(at - whole, 0.), to = next - whole;
    if (from < kNothing && to > 1 - kNothing) {
      part.push_back(segment);
    } else if (segment.isCurve) {
      part.push_back({segment.curve.Piece(from, to), true});
    } else {
      part.push_back(ZR_LineSegment(ZR_Lerp(segment.curve.start, segment.curve.end, from),
                                    ZR_Lerp(segment.curve.start, segment.curve.end, to)));
    }
    at = next;
  }
  return part;
}

std::vector<JoinedLine> ZR_JoinLines(std::vector<OutlineSegments> lines, double near,
                                     const std::function<bool(std::size_t, std::size_t)>& mayJoin) {
  std::vector<CZR_DoubleRect> ends;  // of line i the numbers 2 i and 2 i + 1
  for (const OutlineSegments& line : lines) {
    ends.push_back(ZR_BoxAround(line.front().curve.start, 0));
    ends.push_back(ZR_BoxAround(line.back().curve.end, 0));
  }
  const BoxTree tree(ends);
  std::vector<bool> isTaken(lines.size());
  const auto findNext = [&](std::size_t line, Point at) {
    std::optional<std::size_t> nearest;
    const auto distance = [&](std::size_t end) { return ZR_Distance(ends[end].Center(), at); };
    for (const std::size_t end : tree.FindOverlapping(ZR_BoxAround(at, near))) {
      if (isTaken[end / 2] || !mayJoin(line, end / 2)) continue;
      if (!nearest || std::pair(distance(end), end) < std::pair(distance(*nearest), *nearest)) nearest = end;
    }
    return nearest;
  };
  std::vector<JoinedLine> joined;
  for (std::size_t i = 0; i < lines.size(); ++i) {
    if (isTaken[i]) continue;
    isTaken[i] = true;
    JoinedLine one{std::move(lines[i]), false, i};
    for (const bool isStart : {false, true}) {
      if (isStart) Reverse(one.segments);
      const auto meetsItself = [&one, near] {
        return ZR_IsNear(one.segments.front().curve.start, one.segments.back().curve.end, near);
      };
      while (!meetsItself()) {
        const std::optional<std::size_t> end = findNext(i, one.segments.back().curve.end);
        if (!end) break;
        OutlineSegments& next = lines[*end / 2];
        isTaken[*end / 2] = true;
        if (*end % 2 == 1) Reverse(next);
        MoveEnd(one.segments.back(), next.front().curve.start);
        std::ranges::move(next, std::back_inserter(one.segments));
      }
      one.isClosed = meetsItself() && LengthOf(one.segments) > 2 * kLeast;
      if (isStart) Reverse(one.segments);
      if (one.isClosed) break;
    }
    if (one.isClosed) MoveEnd(one.segments.back(), one.segments.front().curve.start);
    joined.push_back(std::move(one));
  }
  return joined;
}
