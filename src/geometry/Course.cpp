#include "geometry/Course.h"

#include <algorithm>
#include <cmath>

#include "geometry/Lines.h"

static double CountChords(const OutlineSegment& segment, double off) {
  constexpr double kMost = 1000;
  if (!segment.isCurve) return 1;
  const auto& [start, control1, control2, end] = segment.curve;
  const double bend = std::max(ZR_Length(start - control1 * 2 + control2), ZR_Length(control1 - control2 * 2 + end));
  return std::clamp(std::ceil(std::sqrt(0.75 * bend / off)), 1., kMost);
}

Course::Course(const CZR_VyrnPath& path, double off) : m_segments(ZR_GetSegments(path)), m_isClosed(path.IsClosed()) {
  for (std::size_t i = 0; i < m_segments.size(); ++i) {
    const CZR_CubicBezier& curve = m_segments[i].curve;
    const double count = CountChords(m_segments[i], off);
    for (double k = 0; k < count; ++k) {
      const Point from = curve.PointAt(k / count), to = curve.PointAt((k + 1) / count);
      const double start = GetLength(), end = start + ZR_Distance(from, to);
      if (end > start) m_chords.push_back({from, to, {start, end}, double(i) + k / count, double(i) + (k + 1) / count});
    }
  }
}

// The part from one place to another, both counted in segments. On a closed outline it may run on over the first node.
static OutlineSegments GetStretch(const OutlineSegments& outline, double start, double end) {
  constexpr double kNothing = 1e-6;
  OutlineSegments part;
  for (double at = start; at < end - kNothing;) {
    const double whole = std::floor(at + kNothing), next = std::min(whole + 1, end);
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

OutlineSegments Course::GetPart(Way way) const { return GetStretch(m_segments, CountAt(way.from), CountAt(way.to)); }

const Chord& Course::ChordAt(double way) const {
  const auto isBefore = [way](const Chord& each) { return each.way.to < way; };
  return *std::partition_point(m_chords.begin(), m_chords.end() - 1, isBefore);
}

static double PartAt(const Chord& chord, double way) {
  return std::clamp((way - chord.way.from) / chord.way.Length(), 0., 1.);
}

Point Course::PointAt(double way) const {
  if (m_isClosed) way -= std::floor(way / GetLength()) * GetLength();
  const Chord& chord = ChordAt(way);
  return ZR_Lerp(chord.from, chord.to, PartAt(chord, way));
}

double Course::CountAt(double way) const {
  const bool isBeyond = m_isClosed && way > GetLength();
  if (isBeyond) way -= GetLength();
  const Chord& chord = ChordAt(way);
  return std::lerp(chord.begin, chord.end, PartAt(chord, way)) + (isBeyond ? double(m_segments.size()) : 0);
}
