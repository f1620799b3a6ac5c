// From the places of a slider to millimetres a second, or grams.
#pragma once

#include "cutting/models/CutterModel.h"

namespace Scales {

// Turns the place of a slider into the number a machine needs, and into the text a user reads.
// Small functions do the conversion, by formula or by table, and a ValueScale joins one with its
// description. The description calls the same function, so what is shown can't drift from what is
// converted. The function is a template argument here, which is why the lambda needs no capture.
template <long (*kToDevice)(long)>
inline constexpr ValueScale kMillimetres{.toDevice = kToDevice, .describe = [](long value) -> CZR_String {
                                           return ZR_FormatText("%dmm/s", kToDevice(value));
                                         }};

constexpr long Fifties(long value) { return value * 50; }
// Places 1 to 12 give 50 to 600. Anything else gives 200, so 13 doesn't become 650.
constexpr long Lynx(long value) { return value >= 1 && value <= 12 ? value * 50 : 200; }
// Counts from 0: places 0 to 9 give 1 to 10, then steps of 5 follow, with 15 at place 10.
constexpr long OnesThenFives(long value) { return value <= 9 ? value + 1 : 5 * value - 35; }
// Goes on evenly where the halves meet: 9 gives 9, 10 gives 10, and 11 gives 15.
constexpr long MaxxAir(long value) { return value < 10 ? value : 5 * value - 40; }

// Hundredths of a millimetre.
constexpr long EclipsSpeed(long value) {
  constexpr long kSpeeds[] = {85,    115,   200,   700,   2000,  5000,  7000,  9000,  11000, 13000,
                              14500, 19000, 22000, 26000, 32000, 37000, 39000, 41000, 42500};
  // Places count from 1 and the table from 0, hence the - 1. Outside 1 to 19 the result is 5000,
  // the same as at place 6.
  return value >= 1 && value <= std::ssize(kSpeeds) ? kSpeeds[value - 1] : 5000;
}

constexpr long EclipsGrams(long value) {
  constexpr short kGrams[] = {
      50,  53,  54,  55,  56,  57,  58,  59,  60,  60,  61,  62,  63,  64,  65,  66,  67,  68,  69,  70,  72,  73,  74,
      75,  76,  77,  78,  80,  81,  82,  83,  85,  86,  87,  89,  90,  91,  93,  94,  96,  97,  99,  100, 102, 103, 105,
      107, 108, 110, 112, 113, 115, 117, 119, 120, 122, 124, 126, 128, 130, 132, 134, 136, 138, 140, 142, 145, 147, 149,
      151, 154, 156, 158, 161, 163, 166, 168, 171, 174, 176, 179, 182, 185, 187, 190, 193, 196, 199, 202, 205, 209, 212,
      215, 218, 222, 225, 229, 232, 236, 239, 243, 247, 251, 254, 258, 262, 266, 270, 275, 279, 283, 287, 292, 296, 301,
      305, 310, 315, 320, 325, 330, 335, 340, 345, 350, 356, 361, 367, 372, 378, 384, 390, 396, 402, 408, 414, 421, 427,
      434, 440, 447, 454, 461, 468, 475, 483, 490, 498, 505, 513, 521, 529, 537, 545, 554, 562, 571, 579, 588, 600};
  // Checks the range before it reads, so 0 and 161 give 300 grams and don't reach past the 160
  // entries.
  return value >= 1 && value <= std::ssize(kGrams) ? kGrams[value - 1] : 300;
}

// The last step, 19, is also the last place in the table of EclipsSpeed, as 160 below is in that
// of EclipsGrams.
inline constexpr SimpleStep kSimpleSpeeds[] = {{2, 2},   {4, 4},   {6, 6},   {8, 8},  {10, 10},
                                               {12, 12}, {14, 14}, {16, 16}, {19, 19}};
inline constexpr SimpleStep kSimpleForces[] = {{15, 20},  {30, 40},   {45, 50},   {60, 70},  {75, 80},
                                               {90, 100}, {105, 110}, {120, 130}, {160, 160}};

inline constexpr ValueScale kEclipsSpeed{.toDevice = EclipsSpeed,
                                         .describe = [](long value) -> CZR_String {
                                           // Dividing as a double keeps the fraction: place 1
                                           // holds 85 and reads "0.8" or "0.9", not "0", and place
                                           // 6 reads "50.0mm/s (6)".
                                           return ZR_FormatText("%.1fmm/s (%d)", double(EclipsSpeed(value)) / 100,
                                                                value);
                                         },
                                         .simple = kSimpleSpeeds};
inline constexpr ValueScale kEclipsForce{
    .toDevice = EclipsGrams,
    .describe = [](long value) -> CZR_String { return ZR_FormatText("%dg (%d)", EclipsGrams(value), value); },
    .simple = kSimpleForces};

}  // namespace Scales
