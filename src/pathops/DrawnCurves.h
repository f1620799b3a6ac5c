// Computed areas end along the outlines that they were made of. There they get these outlines' own lines and curves:
// what is straight stays straight, and the same drawing gives the same outline.
#pragma once

#include <optional>

#include "geometry/BoxTree.h"
#include "geometry/Course.h"
#include "pathops/ClipperBridge.h"

class DrawnCurves {
 public:
  DrawnCurves(const PieceList& pieces, RenderFlags read);

  // A closed one; null: too little of the polygon runs along them.
  std::unique_ptr<CZR_VyrnPath> Redraw(const IntPolygon& polygon) const;

 private:
  struct Run;
  std::optional<Run> FindRun(Point from, Point to, const Run* last) const;
  bool GoesOn(const Run& run, const Run& next) const;
  OutlineSegments GetSegments(const Run& run) const;

  std::vector<Course> m_outlines;
  std::vector<std::pair<std::size_t, const Chord*>> m_chords;
  std::optional<BoxTree> m_tree;
};
