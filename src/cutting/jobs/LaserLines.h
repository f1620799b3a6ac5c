// All that a laser cuts and engraves of a page, as one job: it needs no stop between its pens.
#pragma once

#include "cutting/jobs/VyrnCutJob.h"
#include "document/cut/Doubts.h"
#include "output/CutResult.h"

class LaserLines {
 public:
  // crops: what lies beyond the mat is left out. Tiles need it.
  LaserLines(const CZR_VyrnPage& page, const CutPlan& plan, bool onlySelected, bool crops);

  bool IsOf(const CutPlan& plan, bool onlySelected, bool crops) const;
  bool CutsEdges() const { return m_cut && m_cut->alongEdges; }  // as a knife does: only what is seen

  CZR_VyrnCutJob job{};
  bool leavesOutWeeding = false;

 private:
  // Adds what is engraved to a job. Weeding lines may be left out of both its lists.
  void Paint(CZR_VyrnCutJob& of, OutputFilter filter, bool withoutWeeding) const;
  void TakePen();
  void FindThickLines();

  const std::optional<LaserCut> m_cut;  // the user's choice for all that is cut; none: the pens decide, by colour
  const bool m_isOfSelection, m_isCropped, m_engravesThickLines;
  CutSheet m_strokes;                // owns the lines to be cut
  CZR_VyrnOutputPrep m_uncropped{};  // owns what is engraved
  std::vector<ObjectPtr> m_made{};   // copies with another pen, which the job has in place of their originals
};
