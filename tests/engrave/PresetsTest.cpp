#include <gmock/gmock.h>

#include <filesystem>

#include "core/files/VyrnAppFolders.h"
#include "cutting/models/VyrnCutter.h"
#include "cutting/models/brands/Brands.h"
#include "document/VyrnDocument.h"
#include "document/cut/CutPlan.h"
#include "engrave/EngraveJob.h"
#include "engrave/PresetFile.h"
#include "engrave/VyrnEngravePresetManager.h"
#include "tests/core/FullDisk.h"
#include "tests/cutting/devices/Workshop.h"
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
  EXPECT_THAT(again.ListNames(), ElementsAre("< Original Settings >", _, "..-Beta", "alpha", "gamma"));
  again.SelectAt(3);
  odd.immediate = false;  // no file starts a laser
  EXPECT_TRUE(again.GetCurrent() == odd);
  EXPECT_FALSE(again.Edit([](Preset& preset) { preset.mirror = true; }));
  EXPECT_TRUE(again.Edit([](Preset& preset) { preset.mirror = false; }));
  odd.mirror = false;
  EXPECT_TRUE(again.GetCurrent() == odd && again.GetCurrentIndex() == Manager::kWorking);

  EXPECT_EQ((FullDisk(), again.SaveCurrentAs("full").error), EFBIG);
  WriteResult written;
  EXPECT_EQ(again.Import(TestFile("presets/of a model/short.gl"), written), Manager::FileProblem::NoPreset);
  EXPECT_EQ(again.Import(folder, written), Manager::FileProblem::Unreadable);
  EXPECT_FALSE(again.DeleteCurrent());
  TestFile("gamma.txt").WriteWholeFile(kFour + "[PEN]");
  EXPECT_EQ(again.Import(TestFile("gamma.txt"), written), Manager::FileProblem::None);
  EXPECT_EQ(again.ListNames().at(again.GetCurrentIndex()), "gamma 2");
  EXPECT_TRUE(again.DeleteCurrent());
  EXPECT_EQ(folder.GetChildPaths().size(), 4u);
}

// A mug today must not spoil the coaster of another project, nor a transfer the gasket; Monday's acrylic is burnt with
// its own values on Wednesday, too.
class LaserPlans : public Test {
 protected:
  LaserPlans() {
    cutter.SetModelIndex(3);
    std::filesystem::create_directories(GetAppFolders()[AppFolder::Prefs].GetPath().c_str());
  }
  ~LaserPlans() override { GetAppFolders()[AppFolder::Prefs].EmptyFolder(true); }
  Preset Read(const CutPlan& plan) { return ZR_GetLaserPreset(plan, cutter).values; }
  std::string Describe(const Preset& preset) { return ZR_WritePresetText(preset, *cutter.GetModel().engraver); }
  void Burn(CutPlan& plan, const Preset& preset, const char* name = "") {
    ZR_SetLaserPreset(plan, cutter, mat, {name, preset});
    ASSERT_TRUE(ZR_KeepLastLaserJob(plan, cutter));
  }

  CZR_VyrnCutter cutter{BrandNamed("kovengraver")};
  const DocumentMat mat;
  const Preset plain = Read({});
};

TEST_F(LaserPlans, EachProjectHasItsOwn) {
  Preset round = plain, acrylic = plain;
  round.rotary = round.mirror = true;
  round.rotaryDiameter = 3.2;
  round.position = EngravePosition::WithoutHome;
  acrylic.pens[1].power = 100;
  acrylic.pens[1].speed = 2;
  acrylic.position = EngravePosition::Center;
  acrylic.invert = true;
  acrylic.markMode = MarkMode::Stamp;
  acrylic.useOriginal = true;
  acrylic.posX = 7;
  CutPlan mug, monday, next;
  Burn(monday, acrylic);
  Burn(mug, round);
  EXPECT_EQ(Describe(Read(mug)), Describe(round));
  EXPECT_EQ(ZR_GetLaserPreset(mug, cutter).flat, ZR_GetEngraveField(mat));
  EXPECT_EQ(Describe(Read(monday)), Describe(acrylic));
  Burn(monday, acrylic);
  Preset begun = acrylic;  // it is still on the bed, but the next piece lies elsewhere
  begun.position = plain.position;
  begun.useOriginal = begun.invert = false;
  begun.markMode = plain.markMode;
  begun.posX = 0;
  EXPECT_EQ(Describe(Read(next)), Describe(begun));
}

TEST_F(LaserPlans, APresetIsNamedWhileItBurnsAsItDid) {
  Manager presets(cutter, {});
  presets.Edit([](Preset& preset) { preset.mirror = true; });
  ASSERT_TRUE(presets.SaveCurrentAs("From behind"));
  const auto name = [&](const CutPlan& plan) { return Manager(cutter, plan).GetChosen().name; };
  CutPlan plan;
  Burn(plan, presets.GetCurrent(), "From behind");
  EXPECT_EQ(name(plan), "From behind");
  EXPECT_EQ(name({}), "From behind");
  EXPECT_TRUE(Read({}).mirror) << "that preset says so itself";
  presets.Edit([](Preset& preset) { preset.pens[0].power = 99; });
  ASSERT_TRUE(presets.SaveCurrentAs("From behind"));
  EXPECT_FALSE(Manager(cutter, plan).IsUserPresetCurrent());
  EXPECT_EQ(name(plan), "From behind") << "the plan stays as it is";
  EXPECT_EQ(Read(plan).pens[0].power, plain.pens[0].power);
  EXPECT_EQ(Manager(cutter, {}).GetCurrent().pens[0].power, 99) << "a new project follows it";
  EXPECT_TRUE(presets.DeleteCurrent());
}

TEST_F(LaserPlans, NoFileLeavesTheRangesOrStartsTheLaser) {
  CutPlan plan{.laser = {.position = 99999, .start = Point{1e15, -1e15}, .rotary = RotaryPiece{-3, 1e15}}};
  plan.materials[cutter.GetPlanKey()] = kFour + "[OPTION]\nIMMEDIATE=1\n[PEN]\nPEN1POWER=999999\nPEN1SPEED=0\n";
  const Preset read = Read(plan);
  EXPECT_FALSE(read.immediate);
  EXPECT_EQ(read.pens[0].power, 100);
  EXPECT_GT(read.pens[0].speed, 0);
  EXPECT_EQ(read.position, EngravePosition::Center);
  EXPECT_LE(read.posX, 10000);
  EXPECT_GE(read.posY, 0);
  EXPECT_GE(read.rotaryDiameter, 0);
  cutter.GetSettings().startsAtOnce = true;
  EXPECT_TRUE(Read(plan).immediate);
}

}  // namespace
