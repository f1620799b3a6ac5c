// An outline that is measured along its way, in straight chords, and gives back its own lines and curves between two
// places there.
#pragma once

#include "geometry/Segments.h"

// A stretch of an outline, in units from its start. On a closed one it may run on over the start.
struct Stretch {
  double from, to;
  double Length() const { return to - from; }
};

struct Chord {
  Point from, to;
  Stretch way;
  double begin, end;  // the same places counted in segments: 2.5 is halfway along the third
};

class Course {
 public:
  Course() = default;
  Course(const CZR_VyrnPath& path, double off);  // `off`: how far chords may lie from their curves

  bool IsClosed() const { return m_isClosed; }
  double GetLength() const { return m_chords.empty() ? 0 : m_chords.back().way.to; }
  const std::vector<Chord>& GetChords() const { return m_chords; }
  // Places are units from the start.
  Point PointAt(double place) const;  // on its chords
  OutlineSegments GetPart(Stretch stretch) const;

 private:
  const Chord& ChordAt(double place) const;
  double CountSegmentsTo(double place) const;  // with a part of the last one

  OutlineSegments m_segments{};
  bool m_isClosed = false;
  std::vector<Chord> m_chords{};
};
