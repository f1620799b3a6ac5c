// The window in which the order of a job's paths is chosen, and watched before they are cut.
#pragma once

#include "cutting/jobs/VyrnCutJobList.h"
#include "cutting/jobs/VyrnCutPathSorter.h"

// The jobs are built. OK gives the order to their plan; false: cancelled. `scores` tells which lines a laser only
// scores, as these come first; for other cutters the jobs tell that.
bool ZR_ChooseCutOrder(const CZR_VyrnDocument& document, const CZR_VyrnCutter& cutter, CZR_VyrnCutJobList& jobs,
                       CZR_VyrnCutPathSorter::Test scores = {});
