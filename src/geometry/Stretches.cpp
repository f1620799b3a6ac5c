#include "geometry/Stretches.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "core/threads/Parallel.h"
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
  Divider(const OutlineSegments& outline, bool isClosed, double near, const KindOf& kindOf)
      : m_outline(outline), m_isClosed(isClosed), m_near(near), m_kindOf(kindOf) {}

  std::vector<Stretch> Divide() {
    double sinceLast = kStep;
    for (std::size_t i = 0; i < m_outline.size(); ++i) {
      const double length = LengthOf(i), count = std::ceil(length / kStep);
      if (sinceLast += length; sinceLast < kStep) continue;
      sinceLast = 0;
      for (double k = 0; k < count; ++k) m_places.push_back({double(i) + (k + 0.5) / count, 0});
    }
    constexpr std::size_t kTogether = 500;
    ZR_RunInParallel((m_places.size() + kTogether - 1) / kTogether, [this](std::size_t part) {
      const std::size_t end = std::min((part + 1) * kTogether, m_places.size());
      for (std::size_t i = part * kTogether; i < end; ++i) m_places[i].kind = KindAt(m_places[i].at, m_near);
    });
    const double start = m_isClosed ? StartWithinLongest() : 0;
    std::vector<Stretch> found;
    for (std::size_t i = 0; i < m_places.size(); ++i) {
      if (i > 0 && m_places[i - 1].kind == m_places[i].kind) continue;
      const double from = i > 0 ? std::max(FindChange(i), found.back().from) : start;
      if (i > 0) found.back().to = from;
      found.push_back({from, from, m_places[i].kind});
    }
    if (!found.empty()) found.back().to = start + double(m_outline.size());
    return found;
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
    const double whole = std::floor(at);
    const CZR_CubicBezier& curve = m_outline[std::size_t(whole) % m_outline.size()].curve;
    return m_kindOf({curve.PointAt(at - whole), DirectionAt(curve, at - whole), near});
  }

  // So that whatever changes has places on both sides.
  double StartWithinLongest() {
    const std::size_t count = m_places.size();
    std::size_t middle = 0, longest = 0;
    for (std::size_t i = 0, length = 0; i < 2 * count; ++i) {
      length = i > 0 && m_places[i % count].kind == m_places[(i - 1) % count].kind ? length + 1 : 1;
      if (length > count) return 0;
      if (length > longest) longest = length, middle = i - length / 2;
    }
    for (std::size_t i = 0; i < middle % count; ++i) m_places[i].at += double(m_outline.size());
    std::ranges::rotate(m_places, m_places.begin() + std::ptrdiff_t(middle % count));
    return m_places.empty() ? 0 : m_places.front().at;
  }

  // Between the place and the one before it. Lines that cross are told apart more closely than those that run side by
  // side; at a small angle they cross some places away.
  double FindChange(std::size_t place) const {
    constexpr double kCloser = 0.05;
    const double closer = m_near * kCloser;
    const int before = m_places[place - 1].kind, after = m_places[place].kind;
    const auto isBefore = [before](int kind) { return kind == before; };
    const auto isNotAfter = [after](int kind) { return kind != after; };
    if (isBefore(KindAt(m_places[place - 1].at, closer)) && KindAt(m_places[place].at, closer) == after)
      return Halve(place, closer, isBefore);
    if (const std::size_t crossing = FindCrossing(place, closer, isBefore)) return Halve(crossing, closer, isBefore);
    if (const std::size_t crossing = FindCrossing(place, closer, isNotAfter))
      return Halve(crossing, closer, isNotAfter);
    return Halve(place, m_near, isBefore);
  }

  // 0: there is none, or several.
  std::size_t FindCrossing(std::size_t place, double closer, const auto& isBefore) const {
    constexpr std::size_t kAround = 5;
    std::size_t first = place, last = place;
    while (first > 0 && place - first < kAround && isBefore(m_places[first - 1].kind)) --first;
    while (last < m_places.size() && last - place < kAround && !isBefore(m_places[last].kind)) ++last;
    std::size_t crossing = first;
    for (std::size_t i = first; i < last; ++i) {
      if (!isBefore(KindAt(m_places[i].at, closer))) continue;
      if (crossing != i) return 0;
      ++crossing;
    }
    return crossing == first || crossing == last ? 0 : crossing;
  }

  double Halve(std::size_t place, double near, const auto& isBefore) const {
    constexpr double kAtNode = 0.05;
    constexpr int kHalvings = 14;
    double from = m_places[place - 1].at, to = m_places[place].at;
    for (int i = 0; i < kHalvings; ++i) {
      const double middle = (from + to) / 2;
      (isBefore(KindAt(middle, near)) ? from : to) = middle;
    }
    const double node = std::round(to);
    const bool isAtNode = std::abs(to - node) * LengthOf(std::size_t(to) % m_outline.size()) < kAtNode;
    return isAtNode ? node : to;
  }

  struct Place {
    double at;
    int kind;
  };

  const OutlineSegments& m_outline;
  const bool m_isClosed;
  const double m_near;
  const KindOf& m_kindOf;
  std::vector<Place> m_places{};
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

}  // namespace

std::vector<Stretch> ZR_FindStretches(const OutlineSegments& outline, bool isClosed, double near,
                                      const KindOf& kindOf) {
  std::vector<Stretch> all = Divider(outline, isClosed, near, kindOf).Divide();
  const auto overStart = [&] {
    if (!isClosed || all.size() < 2 || all.front().kind != all.back().kind) return;
    all.back().to += all.front().to - all.front().from;
    all.erase(all.begin());
  };
  overStart();
  const auto isShort = [&](const Stretch& each) { return LengthOf(ZR_GetStretch(outline, each)) < kLeast; };
  for (std::ptrdiff_t checked = 0; all.size() > 1;) {
    const auto found = std::find_if(all.begin() + checked, all.end(), isShort);
    if (found == all.end()) break;
    constexpr std::ptrdiff_t kJoined = 2;  // with it, at most; those before them are long enough
    checked = std::max(found - all.begin() - kJoined, std::ptrdiff_t(0));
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
      if (isStart) ZR_Reverse(one.segments);
      const auto meetsItself = [&one, near] {
        return ZR_IsNear(one.segments.front().curve.start, one.segments.back().curve.end, near);
      };
      while (!meetsItself()) {
        const std::optional<std::size_t> end = findNext(i, one.segments.back().curve.end);
        if (!end) break;
        OutlineSegments& next = lines[*end / 2];
        isTaken[*end / 2] = true;
        if (*end % 2 == 1) ZR_Reverse(next);
        MoveEnd(one.segments.back(), next.front().curve.start);
        std::ranges::move(next, std::back_inserter(one.segments));
      }
      one.isClosed = meetsItself() && LengthOf(one.segments) > 2 * kLeast;
      if (isStart) ZR_Reverse(one.segments);
      if (one.isClosed) break;
    }
    if (one.isClosed) MoveEnd(one.segments.back(), one.segments.front().curve.start);
    joined.push_back(std::move(one));
  }
  return joined;
}
