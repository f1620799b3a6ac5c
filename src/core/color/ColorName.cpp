#include "core/color/ColorName.h"

#include <algorithm>

namespace Text {
constexpr TextId kBlack{14030}, kGray{14031}, kWhite{14032}, kRed{14033}, kOrange{14034}, kBrown{14035}, kYellow{14036},
    kGreen{14037}, kTurquoise{14038}, kBlue{14039}, kPurple{14040}, kPink{14041};
}

static TextId FindWord(const Hsv& color) {
  constexpr std::pair<double, TextId> kHues[] = {{15, Text::kRed},     {42, Text::kOrange},     {68, Text::kYellow},
                                                 {165, Text::kGreen},  {190, Text::kTurquoise}, {255, Text::kBlue},
                                                 {290, Text::kPurple}, {342, Text::kPink}};  // up to that hue
  const auto [hue, saturation, value] = color;
  if (value < 0.2) return Text::kBlack;
  if (saturation < 0.12) return value > 0.9 ? Text::kWhite : Text::kGray;
  const auto* const found = std::ranges::find_if(kHues, [hue](const auto& each) { return hue < each.first; });
  const TextId word = found == std::end(kHues) ? Text::kRed : found->second;
  const bool isPale = saturation < 0.5, isDark = value < 0.7;
  if (word == Text::kRed && isPale && !isDark) return Text::kPink;
  if (word == Text::kOrange && (isDark || (isPale && value < 0.9))) return Text::kBrown;
  return word == Text::kPink && isDark ? Text::kPurple : word;
}

CZR_String ZR_SayColor(const CZR_Color& color) {
  Hsv hsv;
  color.GetHSV(hsv);
  return CZR_String(FindWord(hsv));
}
