// An engrave preset as a ".GL" file, and the limits of its values: one table writes, reads and limits them.
#pragma once

#include "core/files/Path.h"
#include "engrave/VyrnEngravePreset.h"

struct EngraveLimits {
  double least, most;
};

// Each in the unit of its value in VyrnEngravePreset.h.
namespace EngraveRange {
constexpr EngraveLimits kSpeed{0.1, 100}, kPower{0, 100};                        // percent
constexpr EngraveLimits kPpi{30, CZR_VyrnEngravePen::kPpiOff};                   // pulses on an inch
constexpr EngraveLimits kFocusOffset{-5, 20}, kOptionD{-10, 10}, kPitch{0, 60};  // millimetres
constexpr EngraveLimits kRotaryOffset{0, 200 / 25.4};                            // inches: 200 mm
constexpr EngraveLimits kScaling{-50, 50};                                       // thousandths
constexpr EngraveLimits kRepeat{1, 100}, kContrast{-50, 50}, kTuning{-20, 20}, kStampCurve{-10, 10}, kStampSpan{0, 14};
}  // namespace EngraveRange

// Into the ranges, and to what the model has and the other values allow.
void ZR_LimitPreset(CZR_VyrnEngravePreset& preset, const EngraverModel& model);

CZR_String ZR_WritePresetText(const CZR_VyrnEngravePreset& preset, const EngraverModel& model);
// What it lacks has its default. None: it has fewer than five sections.
std::optional<CZR_VyrnEngravePreset> ZR_ReadPresetText(std::string_view text, const EngraverModel& model);
