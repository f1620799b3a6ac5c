// Computed areas end along the outlines that they were made of. There they get these outlines' own lines and curves:
// what is straight stays straight, and the same drawing gives the same outline.
#pragma once

#include <optional>
#include <span>

#include "geometry/BoxTree.h"
#include "geometry/Course.h"
#include "pathops/ClipperBridge.h"

class DrawnCurves {
 public:
  DrawnCurves(const PieceList& pieces, RenderFlags read);

  // Gives a closed path. Null: too little of the polygon runs along the outlines.
  std::unique_ptr<CZR_VyrnPath> Redraw(const IntPolygon& polygon) const;

 private:
  struct Run;
  struct Part;
  std::optional<Run> FindRun(Point from, Point to, const Run* last) const;
  bool GoesOn(const Run& run, const Run& next) const;
  OutlineSegments GetSegments(const Run& run) const;
  std::vector<Part> ListParts(const IntPolygon& polygon) const;

  struct Stretch {
    std::size_t outline;
    std::span<const Chord> chords;  // some that follow each other: a box for each would take far more memory
  };

  std::vector<Course> m_outlines;
  std::vector<Stretch> m_stretches;
  std::optional<BoxTree> m_tree;
};
