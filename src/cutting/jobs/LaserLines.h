// All that a laser does of a page: it needs no stop between its pens.
#pragma once

#include "cutting/jobs/VyrnCutJob.h"
#include "output/CutResult.h"

struct LaserLines {
  LaserLines(const CZR_VyrnPage& page, const CutPlan& plan, bool onlySelected, bool crops);

  CZR_VyrnCutJob job{};
  CutSheet strokes;
  bool isOfSelection, isCropped, leavesOutWeeding = false;

 private:
  void Paint(CZR_VyrnCutJob& its, OutputFilter filter, bool withoutWeeding) const;

  CZR_VyrnOutputPrep m_uncropped{};
};
