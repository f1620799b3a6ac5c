#include "engrave/LaserPlan.h"

#include <cmath>

#include "core/files/FreeName.h"
#include "core/files/VyrnAppFolders.h"
#include "cutting/models/VyrnCutter.h"
#include "document/DocumentMat.h"
#include "document/cut/CutPlan.h"
#include "engrave/EngraveJob.h"
#include "engrave/PresetFile.h"

namespace {

using Preset = CZR_VyrnEngravePreset;

constexpr std::string_view kChosen = "CHOSEN=";  // a line before the preset's text, which readers of presets ignore

CZR_Path GetLastFile(const EngraverModel& model) {
  const CZR_String name = ZR_AsFileName(ZR_FormatText("Last job %s.GL", model.name));
  return CZR_Path().SetInFolder(name, GetAppFolders()[AppFolder::Prefs]);
}

bool IsReflected(const CutMirror& mirror) { return mirror.x != mirror.y; }

void SetField(Point inches, Preset& preset) {
  preset.fieldX = inches.x;
  preset.fieldY = inches.y;
}

// Resets what is kept elsewhere: in the plan, in the mat, and in the engraver's settings.
void ClearPlacement(Preset& preset) {
  const Preset none;
  preset.immediate = none.immediate;
  preset.position = none.position;
  preset.useSmartCenter = preset.useOriginal = preset.rotary = false;
  preset.posX = preset.posY = 0;
  std::tie(preset.rotaryDiameter, preset.rotaryOffset) = std::tie(none.rotaryDiameter, none.rotaryOffset);
  SetField({none.fieldX, none.fieldY}, preset);
}

// Rounds to a hundredth of a millimetre. Projects keep fewer digits than a double has: without this, the same job could
// lie a dot off once the project was saved and opened.
double Rounded(double inches) { return std::round(inches * 2540) / 2540; }

void TakePlacement(const LaserPlacement& from, Preset& preset) {
  preset.position = EngravePosition(from.position);
  preset.useSmartCenter = from.smartCenter;
  preset.useOriginal = from.start.has_value();
  if (from.start) {
    preset.posX = Rounded(from.start->x);
    preset.posY = Rounded(from.start->y);
  }
  preset.rotary = from.rotary.has_value();
  if (from.rotary) {
    preset.rotaryDiameter = Rounded(from.rotary->diameter);
    preset.rotaryOffset = Rounded(from.rotary->offset);
  }
}

LaserPlacement GetPlacement(const Preset& preset) {
  LaserPlacement placement{.position = int(preset.position), .smartCenter = preset.useSmartCenter};
  if (preset.useOriginal) placement.start = {preset.posX, preset.posY};
  if (preset.rotary) placement.rotary = {preset.rotaryDiameter, preset.rotaryOffset};
  return placement;
}

ChosenPreset ReadText(std::string_view text, const EngraverModel& model) {
  const Preset none;
  ChosenPreset chosen;
  const std::string_view line = text.substr(0, text.find('\n'));
  if (line.starts_with(kChosen)) chosen.name = CZR_String(line.substr(kChosen.size()));
  chosen.values = ZR_ReadPresetText(text, model).value_or(Preset());
  const Point field{chosen.values.fieldX, chosen.values.fieldY};
  if (field != Point{none.fieldX, none.fieldY}) chosen.flat = field;
  ClearPlacement(chosen.values);
  return chosen;
}

}  // namespace

ChosenPreset ZR_GetLaserPreset(const CutPlan& plan, const CZR_VyrnCutter& engraver) {
  const EngraverModel& model = *engraver.GetModel().engraver;
  const auto planned = plan.materials.find(engraver.GetPlanKey());
  const bool isPlanned = planned != plan.materials.end();
  const std::optional<Bytes> last = isPlanned ? std::nullopt : GetLastFile(model).ReadWholeFile();
  const std::string_view ofLastJob = last ? ZR_AsText(*last) : std::string_view();
  ChosenPreset chosen = ReadText(isPlanned ? std::string_view(planned->second) : ofLastJob, model);
  if (!isPlanned || !plan.laser.rotary) chosen.flat.reset();
  Preset& preset = chosen.values;
  // Presets that the list has by itself are called "< … >".
  const bool isUsers = !chosen.name.empty() && !chosen.name.starts_with('<');
  preset.mirror = IsReflected(plan.mirror) || (!isPlanned && isUsers && preset.mirror);
  if (!isPlanned && !isUsers) {  // otherwise, after slate or a stamp, the next piece would be burnt all around
    preset.invert = false;
    if (preset.markMode == MarkMode::Stamp) preset.markMode = MarkMode::OneBit;
  }
  preset.immediate = engraver.GetSettings().startsAtOnce;
  TakePlacement(plan.laser, preset);
  ZR_LimitPreset(preset, model);
  return chosen;
}

void ZR_SetLaserPreset(CutPlan& plan, const CZR_VyrnCutter& engraver, const DocumentMat& mat,
                       const ChosenPreset& chosen) {
  Preset preset = chosen.values;
  if (IsReflected(plan.mirror) != preset.mirror) {  // the preset mirrors along the engraver's own x
    bool& box = mat.GetOrientation() == DocumentMat::Vertical ? plan.mirror.x : plan.mirror.y;
    box = !box;
  }
  // The mat is the field, but around a round piece it is as high as that one's girth: the flat field was kept before.
  const std::optional<Point> flatField =
      plan.laser.rotary ? ZR_GetLaserPreset(plan, engraver).flat : ZR_GetEngraveField(mat);
  Preset planned = preset;
  TakePlacement(plan.laser, planned);
  const LaserPlacement placement = GetPlacement(preset);
  // An equal placement stays as the project's file has it.
  if (placement != GetPlacement(planned)) plan.laser = placement;
  ClearPlacement(preset);
  if (plan.laser.rotary && flatField) SetField(*flatField, preset);
  // This project is mirrored by its plan. New projects begin with this preset, and are mirrored only if it has a name.
  preset.mirror &= !chosen.name.empty();
  plan.materials[engraver.GetPlanKey()] =
      ZR_FormatText("%s%s\n", kChosen, chosen.name) + ZR_WritePresetText(preset, *engraver.GetModel().engraver);
}

bool ZR_KeepLastLaserJob(const CutPlan& plan, const CZR_VyrnCutter& engraver) {
  const auto planned = plan.materials.find(engraver.GetPlanKey());
  return planned == plan.materials.end() || GetLastFile(*engraver.GetModel().engraver).WriteWholeFile(planned->second);
}

std::vector<ChosenPreset> ZR_FindPresetsBefore(const CutPlan& plan, const CZR_VyrnCutter& engraver) {
  const EngraverModel& model = *engraver.GetModel().engraver;
  const auto planned = plan.materials.find(engraver.GetPlanKey());
  if (planned == plan.materials.end()) return {};
  std::vector presets{ReadText(planned->second, model)};
  if (const std::optional<Bytes> last = GetLastFile(model).ReadWholeFile())
    presets.push_back(ReadText(ZR_AsText(*last), model));
  for (ChosenPreset& each : presets) each.values.mirror = false;
  return presets;
}

bool ZR_BurnsAlike(Preset a, Preset b, const EngraverModel& model) {
  for (Preset* const each : {&a, &b}) ClearPlacement(*each);
  return ZR_WritePresetText(a, model) == ZR_WritePresetText(b, model);
}

void ZR_PlaceAlike(const Preset& as, Preset& preset) {
  TakePlacement(GetPlacement(as), preset);
  SetField({as.fieldX, as.fieldY}, preset);
  preset.mirror = as.mirror;
  preset.immediate = as.immediate;
}
