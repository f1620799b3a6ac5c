// Makes jobs of the groups that the user has ticked.
#pragma once

#include "cutting/jobs/VyrnCutJob.h"
#include "cutting/models/VyrnCutter.h"
#include "document/cut/CutPlan.h"

// From now on, the jobs of that color have this tool in place of the cutter's own one. That is kept for the preset that
// the cutter's tool has now: once the user chooses another material there, these values would be wrong for it.
void ZR_GiveTool(CUT_COLOR_GROUP& color, const CZR_VyrnCutter& cutter, const CZR_VyrnCutterSettingsToolData& tool);

// The tool that the color has in place of the cutter's own one, or that one.
CZR_VyrnCutterSettingsToolData ZR_FindTool(const CUT_COLOR_GROUP& color, const CZR_VyrnCutter& cutter,
                                           const CZR_VyrnCutterSettingsToolData& usual);

// No job is empty, and the objects of each are in the page's order.
std::vector<CZR_VyrnCutJob> ZR_MakeJobs(const CUT_COLOR_GROUPS& colors, const CUT_MATERIAL_PRESET_GROUPS& materials,
                                        const CZR_VyrnCutter& cutter, const JobOptions& options);

// Finds the jobs before which the user must change something. No job may be left out afterwards.
void ZR_FindStops(std::vector<CZR_VyrnCutJob>& jobs, const CZR_VyrnCutter& cutter);
