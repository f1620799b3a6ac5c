// What a project keeps for lasers: a placement, which holds for all of them, and a preset for each model.
#pragma once

#include "core/text/String.h"
#include "engrave/VyrnEngravePreset.h"

class CZR_VyrnCutter;
class DocumentMat;
struct CutPlan;

struct ChosenPreset {
  CZR_String name{};  // in the user's list, when it was chosen; empty: the values were set by hand
  CZR_VyrnEngravePreset values{};
  std::optional<Point> flat{};  // inches: the field to go back to after a round piece; none: the bed
};

// The preset that the engraver burns the project with, within its ranges. A project without one gets that of the
// engraver's last job; but the job's placement does not come along, and only a preset that the user has saved still
// mirrors, inverts and makes stamps.
ChosenPreset ZR_GetLaserPreset(const CutPlan& plan, const CZR_VyrnCutter& engraver);
void ZR_SetLaserPreset(CutPlan& plan, const CZR_VyrnCutter& engraver, const DocumentMat& mat,
                       const ChosenPreset& chosen);
// Keeps the plan's preset for projects that have none yet. False: its file could not be written.
bool ZR_KeepLastLaserJob(const CutPlan& plan, const CZR_VyrnCutter& engraver);

// The presets that the user may go back to: the project's, and that of the engraver's last job. A project without one
// has none. Neither mirrors.
std::vector<ChosenPreset> ZR_FindPresetsBefore(const CutPlan& plan, const CZR_VyrnCutter& engraver);

// Whether a job looks the same with both, wherever the piece lies. Values are compared as files round them.
bool ZR_BurnsAlike(CZR_VyrnEngravePreset a, CZR_VyrnEngravePreset b, const EngraverModel& model);
// Takes over where the piece lies, how it is mirrored, and whether the laser starts at once.
void ZR_PlaceAlike(const CZR_VyrnEngravePreset& as, CZR_VyrnEngravePreset& preset);
