// The sizes that mats and materials are offered in: one list for the command, its check mark and every chooser.
#pragma once

#include <array>
#include <span>
#include <string_view>

#include "core/Code.h"
#include "document/DocumentMat.h"

struct MatPreset {
  Code command;
  MatSize size;  // thousandths of an inch
  std::string_view name;
};

// Sizes are named as a vertical mat is seen: its width, across the cutter, comes first. MatSize is a horizontal mat's.
constexpr MatSize ZR_Upright(std::int64_t width, std::int64_t height) { return {height, width}; }

inline constexpr std::array kMatPresets = std::to_array<MatPreset>({
    {"mSz1"_code, ZR_Upright(6000, 12000), "6 × 12 in"},
    {"mSz2"_code, ZR_Upright(12000, 12000), "12 × 12 in"},
    {"mSz3"_code, ZR_Upright(12000, 24000), "12 × 24 in"},
    {"mSzD"_code, ZR_Upright(24000, 24000), "24 × 24 in"},
    {"mSzF"_code, ZR_Upright(7500, 10500), "7.5 × 10.5 in"},
    {"mSzG"_code, ZR_Upright(8000, 10000), "8 × 10 in"},
    {"mSz4"_code, ZR_Upright(8500, 11000), "Letter, 8.5 × 11 in"},
    {"mSz7"_code, ZR_Upright(8270, 11690), "A4, 210 × 297 mm"},
    {"mSz6"_code, ZR_Upright(11690, 16540), "A3, 297 × 420 mm"},
    {"mSz9"_code, ZR_Upright(11811, 8268), "300 × 210 mm"},
    {"mSz8"_code, ZR_Upright(18032, 12008), "458 × 305 mm"},
    {"mSzJ"_code, ZR_Upright(21654, 17323), "550 × 440 mm"},
    {"mSzA"_code, ZR_Upright(25000, 18032), "635 × 458 mm"},
    {"mSzI"_code, ZR_Upright(25197, 18110), "640 × 460 mm"},
    {"mSzB"_code, ZR_Upright(29133, 18110), "740 × 460 mm"},
    {"mSzM"_code, ZR_Upright(30315, 23425), "770 × 595 mm"},
    {"mSzL"_code, ZR_Upright(33071, 24016), "840 × 610 mm"},
    {"mSzN"_code, ZR_Upright(33858, 24016), "860 × 610 mm"},
    {"mSzK"_code, ZR_Upright(36063, 24016), "916 × 610 mm"},
    {"mSzC"_code, ZR_Upright(38031, 24016), "966 × 610 mm"},
    {"mSzH"_code, ZR_Upright(40000, 24016), "1016 × 610 mm"},
    {"mSzE"_code, ZR_Upright(51181, 36024), "1300 × 915 mm"},
});

inline constexpr std::array kMaterialPresets = std::to_array<MatPreset>({
    {"mPz1"_code, ZR_Upright(12000, 12000), "12 × 12 in"},
    {"mPz6"_code, ZR_Upright(12000, 24000), "12 × 24 in"},
    {"mPz3"_code, ZR_Upright(8000, 8000), "8 × 8 in"},
    {"mPz4"_code, ZR_Upright(6000, 6000), "6 × 6 in"},
    {"mPz2"_code, ZR_Upright(8500, 11000), "Letter, 8.5 × 11 in"},
    {"mPz5"_code, ZR_Upright(8270, 11690), "A4, 210 × 297 mm"},
});

// Null: the size is one of the user's own.
constexpr const MatPreset* ZR_FindMatPreset(std::span<const MatPreset> presets, MatSize size) {
  for (const MatPreset& preset : presets) {
    if (preset.size == size) return &preset;
  }
  return nullptr;
}

std::span<const Code> ZR_OfferedMats();          // the mats that this edition offers in its lists
const MatPreset& ZR_GetMatPreset(Code command);  // the command must be that of a mat
