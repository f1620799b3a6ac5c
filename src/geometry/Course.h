// An outline that is measured along its way, in straight chords, and gives back its own lines and curves between two
// places there.
#pragma once

#include "geometry/Segments.h"

// A stretch of an outline, in units from its start. On a closed one it may run on over the start.
struct Way {
  double from, to;
  double Length() const { return to - from; }
};

struct Chord {
  Point from, to;
  Way way;
  double begin, end;  // in segments
};

class Course {
 public:
  Course() = default;
  Course(const CZR_VyrnPath& path, double off);  // `off`: how far chords may lie from their curves

  bool IsClosed() const { return m_isClosed; }
  double GetLength() const { return m_chords.empty() ? 0 : m_chords.back().way.to; }
  const std::vector<Chord>& GetChords() const { return m_chords; }
  Point PointAt(double way) const;  // on its chords
  OutlineSegments GetPart(Way way) const;

 private:
  const Chord& ChordAt(double way) const;
  double CountAt(double way) const;  // in segments

  OutlineSegments m_segments{};
  bool m_isClosed = false;
  std::vector<Chord> m_chords{};
};
