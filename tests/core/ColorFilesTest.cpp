#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>

#include "core/color/ColorPalette.h"
#include "core/color/CustomColors.h"

namespace {

CZR_Path Folder(const char* name) {
  const CZR_Path folder = CZR_Path().SetInDocuments(name);
  folder.CreateFolder();
  return folder;
}

TEST(CustomColors, ComeBackInEveryModeFromAFileThatIsWellFormed) {
  CustomColors colors;
  colors[0].SetRGB(1, 0.5, 0.25);
  colors[1].SetColorMode(CZR_Color::kHsv);
  colors[1].SetHSV(210, 0.5, 0.75);
  colors[15].SetColorMode(CZR_Color::kCmyk);
  colors[15].SetCMYK(0.1, 0.8, 0.3, 0.05);
  const CZR_Path file = CZR_Path().SetInDocuments("ColorPicker.dat");
  ASSERT_TRUE(ZR_SaveCustomColours(file, colors));
  EXPECT_EQ(ZR_LoadCustomColours(file), colors);
  EXPECT_THAT(
      ZR_AsText(*file.ReadWholeFile()),
      testing::HasSubstr(R"(<custom><c m="rgb" r="1" g="0.5" b="0.25"/><c m="hsv" h="210" s="0.5" v="0.75"/>)"));
  EXPECT_EQ(std::system(("xmllint --noout '" + file.GetPath() + "'").c_str()), 0);
  EXPECT_FALSE(ZR_SaveCustomColours(CZR_Path("/nowhere/ColorPicker.dat"), colors));
}

TEST(CustomColors, WhatIsDamagedIsWhiteAndShiftsNothing) {
  const CZR_Path file = CZR_Path().SetInDocuments("Damaged.dat");
  file.WriteWholeFile(R"(<xml><custom><x/><c m="lab"/><c m="rgb" r="1e300" g="nan" b="-1"/></custom></xml>)");
  const CustomColors colors = ZR_LoadCustomColours(file);
  EXPECT_TRUE(colors[0].IsWhite() && colors[1].IsWhite() && colors[3].IsWhite());
  EXPECT_EQ(colors[2].GetPacked(), 0xFF0000FF);
  file.WriteWholeFile("<xml><custom>");
  EXPECT_TRUE(ZR_LoadCustomColours(file)[2].IsWhite());
}

TEST(ColorPalettes, AreSortedByNameAndDamagedOnesPassedOver) {
  const CZR_Path folder = Folder("Palettes");
  for (const auto& [name, text] : std::initializer_list<std::pair<const char*, const char*>>{
           {"1.pal", R"(<p><palette name="Zinc"><c m="gray" g="128" n="Half"/><x/></palette>
                        <palette><c m="cmyk" c="10" mg="80" y="0x10" k="500"/></palette></p>)"},
           {"2.PAL", R"(<p><palette name="apple"><c m="rgb" r="255" b="010"/></palette></p>)"},
           {"3.pal", "<p><palette"},
           {"4.pal", "<p/>"},
           {"5.txt", R"(<p><palette name="Text"/></p>)"}})
    CZR_Path().SetInFolder(name, folder).WriteWholeFile(text);
  CZR_ColorPaletteList list;
  list.LoadFolder(folder);
  const auto& palettes = list.GetPalettes();
  ASSERT_EQ(palettes.size(), 2u);
  EXPECT_EQ(palettes[0].colors.at(0).color.GetPacked(), 0xFF0800FF);
  EXPECT_EQ(palettes[1].name, "Zinc");
  EXPECT_EQ(palettes[1].colors.at(0).name, "Half");
  EXPECT_EQ(palettes[1].colors.at(0).color.GetPacked(), 0xFF808080);
  EXPECT_EQ(palettes[1].colors.at(1).color.GetCMYK(), (Cmyk{0.1, 0.8, 0.16, 1}));
}

}  // namespace
