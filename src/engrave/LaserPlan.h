// What a project keeps for lasers: one placement, whichever does the job, and for each model the preset.
#pragma once

#include "core/text/String.h"
#include "engrave/VyrnEngravePreset.h"

class CZR_VyrnCutter;
class DocumentMat;
struct CutPlan;

struct ChosenPreset {
  CZR_String name{};  // in the user's list, when it was chosen; empty: the values were set by hand
  CZR_VyrnEngravePreset values{};
  std::optional<Point> flat{};  // inches: the field when a round piece goes. None: the bed
};

// As that engraver is to do the job, within its ranges. What the plan lacks is as in its last job, but that neither
// placement nor mirror come from there, unless a preset that was chosen by name mirrors.
ChosenPreset ZR_GetLaserPreset(const CutPlan& plan, const CZR_VyrnCutter& engraver);
void ZR_SetLaserPreset(CutPlan& plan, const CZR_VyrnCutter& engraver, const DocumentMat& mat,
                       const ChosenPreset& chosen);
bool ZR_KeepLastLaserJob(const CutPlan& plan, const CZR_VyrnCutter& engraver);  // for projects that have none yet

// Of a project that was burnt: its own, and that of the engraver's last job, if there was one. Neither mirrors.
std::vector<ChosenPreset> ZR_FindPresetsBefore(const CutPlan& plan, const CZR_VyrnCutter& engraver);

// Wherever the piece lies; as finely as files have the values.
bool ZR_BurnsAlike(CZR_VyrnEngravePreset a, CZR_VyrnEngravePreset b, const EngraverModel& model);
void ZR_PlaceAlike(const CZR_VyrnEngravePreset& as, CZR_VyrnEngravePreset& preset);
