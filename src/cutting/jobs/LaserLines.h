// All that a laser does of a page: it needs no stop between its pens.
#pragma once

#include "cutting/jobs/VyrnCutJob.h"
#include "output/Remedies.h"

struct LaserLines {
  LaserLines(const CZR_VyrnPage& page, const CutPlan& plan, bool onlySelected, bool crops);
  bool LeavesOutAllWeeding() const;

  CZR_VyrnCutJob job{};
  std::optional<Remedied> weeding{};
  CZR_VyrnOutputPrep strokes{};

 private:
  void Paint(CZR_VyrnCutJob& its, OutputFilter filter, bool withoutWeeding) const;

  CZR_VyrnOutputPrep m_uncropped{};
  std::vector<ObjectPtr> m_weedingLeft{};
};
