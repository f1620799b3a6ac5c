#include <gmock/gmock.h>

#include "cutting/models/brands/Brands.h"
#include "document/VyrnDocument.h"
#include "document/cut/CutPlan.h"
#include "engrave/PresetFile.h"
#include "engrave/VyrnEngravePresetManager.h"
#include "tests/core/FullDisk.h"
#include "tests/raster/Pictures.h"

using namespace testing;
using Preset = CZR_VyrnEngravePreset;
using Manager = CZR_VyrnEngravePresetManager;

namespace {

const EngraverModel& Model() { return *ZR_EngraverBrands()[0].models[23].engraver; }
const std::string kFour = "[VERSION]\n[PAPER]\n[RASTER]\n[STAMP]x\n";

TEST(EngravePresets, FindsTheNearestPen) {
  for (const auto& [color, pen] : {std::pair(0xFFFFFFu, 9u), {0x404040u, 0u}, {0x7F7F7Fu, 13u}, {0x0000F0u, 1u}}) {
    EXPECT_EQ(CZR_VyrnEngravePenPalette().FindNearestPen(color), pen);
  }
}

TEST(EngravePresets, ReadsOddLines) {
  Preset green, absurd{.markMode = MarkMode::Stamp, .scalingX = -50};
  green.pens[0].color = 44 << 8;
  absurd.pens[15].power = 100;
  const std::pair<std::string, std::optional<Preset>> cases[] = {
      {"[PENS]", std::nullopt},
      {std::string(999, '\0'), std::nullopt},
      {"[OPTION]\nMIRROR=1\r\n[FOO]\n==INVERT=1", Preset{.mirror = true, .invert = true}},
      {"[OPTION]\nMIRROR = 1\nINVERT=2\nRESOLUTION=400\nMARK_MODE=\n=\n", Preset{}},
      {"[OPTION]\nRESOLUTION= 760dpi", Preset{.resolutionIndex = 6}},
      {"[PEN]\nPEN1G=300\nPEN17R=1\nPEN", green},
      {"[OPTION]\nMARK_MODE=99999999999999999999\n[ADVANCE]\nSCALING_X=-999\n[PEN]\nPEN16POWER=12345", absurd},
  };
  for (const auto& [text, preset] : cases) EXPECT_TRUE(ZR_ReadPresetText(kFour + text, Model()) == preset) << text;
}

TEST(EngravePresets, AnEditKeepsAllElseAndASavedPresetComesBack) {
  const CZR_Path folder = TestFile("presets/of a model");
  Manager manager(Model());
  EXPECT_FALSE(manager.LoadFolder(folder));
  Preset odd{MarkMode::Stamp,
             7,
             true,
             true,
             true,
             true,
             true,
             -3,
             4,
             EngravePosition::Center,
             true,
             0.5,
             1.5,
             true,
             true,
             true,
             1,
             2,
             2,
             true,
             3,
             true,
             2,
             false,
             -7,
             10,
             11,
             2,
             0.25,
             false,
             9,
             Halftone::Diffusion,
             10,
             3,
             true,
             2,
             1.25,
             -4,
             5};
  odd.pens[11] = {0x123456, 12.3, 49, 1525, 900, 2, 7, -2.5, true, false, false, true, true, true, true, -1.5, 9, 45};
  ASSERT_TRUE(manager.Edit([&](Preset& preset) { preset = odd; }));
  for (const char* const name : {"alpha", "gamma", "../Beta", "ALPHA"}) ASSERT_TRUE(manager.SaveCurrentAs(name));
  EXPECT_THAT(
      std::string(ZR_AsText(*TestFile("presets/of a model/alpha.GL").ReadWholeFile())),
      AllOf(StartsWith("[VERSION]\nMACH_NAME=Varden GLS Hybrid Pro CO2/30JML\nVERSION=301\n[OPTION]\nMARK_MODE=3\n"),
            HasSubstr("PEN12FIBER=1\nPEN12FREQ=900\n"), HasSubstr("POSX=12700\n"),
            EndsWith("LEVEL1_32=100\n[IMAGE_TUNING]\nFACTOR=-7\n")));
  TestFile("presets/of a model/short.gl").WriteWholeFile(kFour);

  Manager again(Model());
  ASSERT_TRUE(again.LoadFolder(folder));
  EXPECT_THAT(again.ListNames(), ElementsAre("< Original Settings >", _, "gamma", "alpha", "..-Beta"));
  again.SelectAt(3);
  EXPECT_TRUE(again.GetCurrent() == odd);
  EXPECT_FALSE(again.Edit([](Preset& preset) { preset.mirror = true; }));
  EXPECT_TRUE(again.Edit([](Preset& preset) { preset.mirror = false; }));
  odd.mirror = false;
  EXPECT_TRUE(again.GetCurrent() == odd && again.GetCurrentIndex() == Manager::kWorking);

  EXPECT_FALSE((FullDisk(), again.SaveCurrentAs("full")));
  EXPECT_EQ(again.Import(TestFile("presets/of a model/short.gl")), Manager::FileProblem::NoPreset);
  EXPECT_EQ(again.Import(folder), Manager::FileProblem::Unreadable);
  EXPECT_FALSE(again.DeleteCurrent());
  TestFile("gamma.txt").WriteWholeFile(kFour + "[PEN]");
  EXPECT_EQ(again.Import(TestFile("gamma.txt")), Manager::FileProblem::None);
  EXPECT_EQ(again.ListNames().at(again.GetCurrentIndex()), "gamma 2");
  EXPECT_TRUE(again.DeleteCurrent());
  EXPECT_EQ(folder.GetChildPaths().size(), 4u);
}

// A mug today must not spoil the coaster from another document, nor a transfer the gasket.
TEST(EngravePresets, RotaryAndMirrorBelongToThePlan) {
  Manager manager(Model());
  const DocumentMat mat;
  CutPlan mug, coaster;
  const Preset flat = manager.GetCurrent();
  const auto turn = [](Preset& preset) { preset.rotary = preset.mirror = true, preset.rotaryDiameter = 3.2; };
  ASSERT_TRUE(manager.Edit(turn));
  const Preset round = manager.GetCurrent();
  ZR_KeepInPlan(round, mat, mug);
  Preset next = manager.GetCurrentFor(coaster);
  next.rotaryDiameter = flat.rotaryDiameter;
  EXPECT_TRUE(next == flat);
  ASSERT_TRUE(manager.Edit([&](Preset& preset) { preset = flat; }));
  EXPECT_TRUE(manager.GetCurrentFor(mug) == round);

  manager.LoadFolder(TestFile("back"));
  manager.Edit([](Preset& preset) { preset.mirror = true; });
  ASSERT_TRUE(manager.SaveCurrentAs("From behind"));
  EXPECT_TRUE(manager.GetCurrentFor(coaster).mirror) << "that preset says so itself";
}

TEST(EngravePresets, TheNextStartHasThoseOfTheLastJob) {
  const CZR_Path folder = TestFile("kept"), last = TestFile("last.GL");
  const auto start = [&] {
    auto manager = std::make_unique<Manager>(Model());
    manager->LoadFolder(folder);
    manager->RestoreLast(last);
    return manager;
  };
  auto manager = start();
  manager->Edit([](Preset& preset) { preset.pens[1].speed = 2, preset.pens[1].power = 100; });
  const Preset typed = manager->GetCurrent();
  ASSERT_TRUE(manager->StoreLast(last));
  manager = start();
  EXPECT_TRUE(manager->GetCurrent().pens == typed.pens && manager->GetCurrentIndex() == Manager::kWorking);
  ASSERT_TRUE(manager->SaveCurrentAs("Acrylic 3") && manager->StoreLast(last));
  manager = start();
  EXPECT_EQ(manager->ListNames()[manager->GetCurrentIndex()], "Acrylic 3");
  ASSERT_TRUE(manager->DeleteCurrent());
  EXPECT_TRUE(start()->GetCurrent().pens == typed.pens);
}

}  // namespace
