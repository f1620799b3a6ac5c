// All that a laser does of a page: it needs no stop between its pens.
#pragma once

#include "cutting/jobs/VyrnCutJob.h"
#include "document/cut/Doubts.h"
#include "output/CutResult.h"

class LaserLines {
 public:
  LaserLines(const CZR_VyrnPage& page, const CutPlan& plan, bool onlySelected, bool crops);

  bool IsOf(const CutPlan& plan, bool onlySelected, bool crops) const;
  bool CutsEdges() const { return m_cut && m_cut->alongEdges; }  // as a knife does: only what is seen

  CZR_VyrnCutJob job{};
  bool leavesOutWeeding = false;

 private:
  void Paint(CZR_VyrnCutJob& its, OutputFilter filter, bool withoutWeeding) const;
  void TakePen();
  void FindThickLines();

  const std::optional<LaserCut> m_cut;
  const bool m_isOfSelection, m_isCropped, m_engravesThickLines;
  CutSheet m_strokes;
  CZR_VyrnOutputPrep m_uncropped{};
  std::vector<ObjectPtr> m_made{};
};
