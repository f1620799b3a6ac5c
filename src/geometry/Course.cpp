#include "geometry/Course.h"

#include <algorithm>
#include <cmath>

#include "geometry/Lines.h"

// So many chords keep within `off` of the segment: their distance from a curve falls with the square of their number.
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
static OutlineSegments GetSegmentsBetween(const OutlineSegments& outline, double start, double end) {
  constexpr double kNothing = 1e-6;
  OutlineSegments part;
  for (double at = start; at < end - kNothing;) {
    const double whole = std::floor(at + kNothing), next = std::min(whole + 1, end);  // `whole`: the segment's number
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

OutlineSegments Course::GetPart(Stretch stretch) const {
  return GetSegmentsBetween(m_segments, CountSegmentsTo(stretch.from), CountSegmentsTo(stretch.to));
}

const Chord& Course::ChordAt(double place) const {
  const auto isBefore = [place](const Chord& each) { return each.way.to < place; };
  return *std::partition_point(m_chords.begin(), m_chords.end() - 1, isBefore);
}

// How far along the chord a place is: 0 at its start, 1 at its end.
static double PartAt(const Chord& chord, double place) {
  return std::clamp((place - chord.way.from) / chord.way.Length(), 0., 1.);
}

Point Course::PointAt(double place) const {
  if (m_isClosed) place -= std::floor(place / GetLength()) * GetLength();
  const Chord& chord = ChordAt(place);
  return ZR_Lerp(chord.from, chord.to, PartAt(chord, place));
}

double Course::CountSegmentsTo(double place) const {
  const bool isBeyond = m_isClosed && place > GetLength();
  if (isBeyond) place -= GetLength();
  const Chord& chord = ChordAt(place);
  return std::lerp(chord.begin, chord.end, PartAt(chord, place)) + (isBeyond ? double(m_segments.size()) : 0);
}
