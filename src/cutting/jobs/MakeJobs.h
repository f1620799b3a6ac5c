// From the groups that the user has ticked to jobs.
#pragma once

#include "cutting/jobs/VyrnCutJob.h"
#include "cutting/models/VyrnCutter.h"

struct JobOptions {
  bool byColor = false, byMaterial = false;  // with neither: a job for each tool
  bool gathersCuts = true;                   // where the model does
  bool pensFirst = false;                    // then what is drawn comes before them, wherever its list has it
};

// None is empty; the objects of each are in the page's order.
std::vector<CZR_VyrnCutJob> ZR_MakeJobs(const CUT_COLOR_GROUPS& colors, const CUT_MATERIAL_PRESET_GROUPS& materials,
                                        const CZR_VyrnCutter& cutter, const JobOptions& options);
