#include <gtest/gtest.h>

#include "core/color/ColorName.h"

TEST(Color, PackedAndHexTextsComeBack) {
  CZR_Color color(0x0000FF);
  EXPECT_EQ(color, CZR_Color(StandardColor::Red));
  EXPECT_EQ(color.GetPacked(), 0xFF0000FFu);
  color.SetFromHexText("#1e90ff");
  EXPECT_EQ(ZR_ColorToHexText(color.GetPacked()), "#1e90ff");
  color.SetFromHexText("f0a");
  EXPECT_EQ(color.GetPacked(), 0xFFAA00FFu);
  color.SetFromHexText("#12345");
  EXPECT_EQ(color, CZR_Color());
  EXPECT_EQ(ZR_AdjustPackedColor(0x00C001, 50), 0xFF3FFF40u);
  EXPECT_EQ(ZR_AdjustPackedColor(0x00C001, -50), 0xFF008000u);
}

TEST(Color, SetOnInksIsNotLost) {
  CZR_Color color;
  color.SetColorMode(CZR_Color::kCmyk);
  color.SetCMYK(0, 0, 0, 1);
  EXPECT_EQ(color.GetRGB(), (Rgb{0.1373, 0.1216, 0.1255}));
  color.SetRed(1);
  EXPECT_EQ(color.GetRGB(), (Rgb{1, 0.1216, 0.1255}));
  color.SetColorMode(CZR_Color::kCmyk);
  color.SetPacked(0x123456);
  EXPECT_EQ(color.GetPacked(), 0xFF123456u);
}

TEST(Color, HasTheWordThatPeopleSay) {
  const std::pair<const char*, const char*> words[] = {
      {"#000000", "black"}, {"#FFFFFF", "white"},  {"#808080", "gray"},      {"#2E8B3D", "green"},
      {"#D9304A", "red"},   {"#F2C230", "yellow"}, {"#FFA500", "orange"},    {"#8B4513", "brown"},
      {"#000080", "blue"},  {"#800080", "purple"}, {"#40E0D0", "turquoise"}, {"#FFC0CB", "pink"},
      {"#FF69B4", "pink"}};
  for (const auto& [hex, word] : words) {
    CZR_Color color;
    color.SetFromHexText(hex);
    EXPECT_EQ(ZR_SayColor(color), word) << hex;
  }
}

TEST(Color, ConvertsBetweenModels) {
  CZR_Color color;
  color.SetRGB(1.2, -0.1, 0.5);
  EXPECT_EQ(color.GetCMYK(), (Cmyk{0, 1, 0.5, 0}));
  color.SetHSV(240, 1, 1);
  EXPECT_EQ(color, CZR_Color(0., 0., 1.));
  Hsv hsv;
  ASSERT_TRUE(color.GetHSV(hsv));
  EXPECT_EQ(hsv.hue, 240);
  color.SetHSV(400, 1, 1);
  EXPECT_EQ(color.GetCMYK(), (Cmyk{0, 0, 0, 1}));
  EXPECT_EQ(color.fBlack, 1);
}
