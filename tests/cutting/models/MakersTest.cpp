// The scales, presets and saved values that only some makers have.
#include <gmock/gmock.h>

#include "core/files/VyrnAppFolders.h"
#include "cutting/models/CutterCatalogue.h"

namespace {

CZR_VyrnCutter Fresh(std::string_view shortName) {
  const auto all = ZR_GetCatalogue(InstallerBundle::None);
  return CZR_VyrnCutter(
      (*std::ranges::find(all, shortName, [](const auto* each) { return each->GetBrand().shortName; }))->GetBrand());
}

}  // namespace

TEST(Makers, SpeedsAndForcesReadAsOnTheCutter) {
  const std::tuple<const char*, const char*, long, const char*> speeds[] = {
      {"knk", "MaxxAir", 168, "800mm/s"},  {"knk", "Zing", 5, "5"},
      {"blackcat", "Lynx", 13, "200mm/s"}, {"silverbullet", "Professional", 10, "15mm/s"},
      {"madrel", "S24/48", 3, "150mm/s"},  {"eclips2", "eclips 2", 19, "425.0mm/s (19)"}};
  for (const auto& [brand, model, value, text] : speeds) {
    CZR_VyrnCutter cutter = Fresh(brand);
    ASSERT_TRUE(cutter.SelectModelByName(model));
    EXPECT_EQ(cutter.GetTraits().speed.Format(value), text);
  }
  const ValueScale& force = Fresh("eclips2").GetTraits().pressure;
  EXPECT_EQ(force.Format(160), "600g (160)");
  EXPECT_EQ(force.Format(force.FromSimple(1)), "65g (15)");
  for (const auto& [value, step] : {std::pair(20, 1), {21, 2}, {130, 8}, {131, 9}, {999, 9}})
    EXPECT_EQ(force.ToSimple(value), step);
}

TEST(Makers, ToolsBeginWithTheirDefaultPresets) {
  const CZR_VyrnCutter force = Fresh("knk_force");
  const auto &blade = force.GetSettings().GetTool(0), &pen = force.GetSettings().GetTool(1);
  EXPECT_EQ(std::tuple(blade.materialPreset, blade.plungeSpeed, blade.endDepth), std::tuple("Paper", 40, 70));
  EXPECT_EQ(std::tuple(pen.materialPreset, pen.liftSpeed, pen.startDepth), std::tuple("Pen", 15, 35));
  EXPECT_TRUE(Fresh("silhouette_cameo3").GetSettings().GetTool(0).isAutomaticBlade);
  EXPECT_EQ(Fresh("eclips2").GetSettings().GetTool(0).materialPreset, "Medium Cardstock");
}

TEST(Makers, CustomPresetsBeginWithTheModelsOwnValues) {
  using Preset = CZR_VyrnCutMaterialPreset;
  const std::pair<const char*, std::array<long, 4>> cases[] = {
      {"silhouette_curio", {8, 10, 8, 10}}, {"skycut", {4, 80, 4, 80}}, {"eclips2", {10, 25, 10, 25}},
      {"pazzlesvue", {3, 15, 3, 15}},       {"katana", {2, 40, 2, 30}}, {"knk_force", {40, 50, 25, 10}}};
  for (const auto& [brand, wanted] : cases) {
    const CZR_VyrnCutter cutter = Fresh(brand);
    auto& presets = cutter.GetSettings().GetMaterialPresets();
    const Preset &cut = presets.GetCustom(Preset::Cut), &draw = presets.GetCustom(Preset::Draw);
    EXPECT_EQ((std::array<long, 4>{cut.speed, cut.pressure, draw.speed, draw.pressure}), wanted) << brand;
    EXPECT_EQ(presets.FindByName(cut.name), &cut) << brand;
    if (cutter.GetTraits().device != DeviceKind::KnkForce) continue;
    EXPECT_EQ(std::tuple(cut.moveSpeed, cut.liftSpeed, cut.endDepth, draw.startDepth), std::tuple(40, 20, 80, 35));
  }
}

TEST(Makers, TheirOwnValuesAreKeptButForSomeOffsets) {
  using Settings = CZR_VyrnCutterSettings;
  const struct {
    const char* brand;
    bool (*holds)(const Settings&);
  } cases[] = {
      {"skycut",
       [](const Settings& its) {
         return its.cylinder.isAttached && its.cylinder.zeroOffsets[1].x == -5 && its.laserOffset == Steps{};
       }},
      {"knk_orbit",
       [](const Settings& its) {
         return its.cylinder.mode == CylinderValues::Cut && its.cylinder.diameter == 2.5 && !its.cylinder.isAttached;
       }},
      {"knk_force", [](const Settings& its) { return its.originOffset == Steps{} && its.laserOffset.x == 300; }},
      {"craftwell", [](const Settings& its) { return its.ecraft.lines == EcraftValues::DrawAll; }},
      {"graphtec",
       [](const Settings& its) {
         return its.stepsPerInch == Steps{508, 508};
       }},
  };
  GetAppFolders().CreateFolders();
  for (const auto& one : cases) {
    const CZR_VyrnCutter before = Fresh(one.brand);
    Settings& settings = before.GetSettings();
    settings.laserOffset = settings.originOffset = {300, 300};
    settings.nominalSteps = 508;
    settings.cylinder = {
        .mode = CylinderValues::Cut, .isAttached = true, .diameter = 2.5, .zeroOffsets = {{{}, {-5, 6}}}};
    settings.ecraft.lines = EcraftValues::DrawAll;
    ASSERT_TRUE(before.SavePrefs());
    EXPECT_TRUE(one.holds(Fresh(one.brand).GetSettings())) << one.brand;
    for (const CZR_Path& file : GetAppFolders()[AppFolder::Prefs].GetChildPaths()) file.DeleteFile();
  }
}

// A cutter that was measured has other steps along x than along y.
TEST(Makers, ACalibratedCutterBeginsInTheSameCornerOfItsMat) {
  DocumentMat mat;
  ASSERT_TRUE(mat.SetMatSize({24, 12}));
  for (const CZR_VyrnCutter* const offered : ZR_GetCatalogue(InstallerBundle::None)) {
    for (const auto orientation : {DocumentMat::Horizontal, DocumentMat::Vertical}) {
      mat.SetOrientation(orientation);
      const CutFrame plain = offered->MakeFrame(mat);
      CutFrame measured = plain;
      measured.stepsPerInch = {plain.stepsPerInch.x * 1.01, plain.stepsPerInch.y * 0.99};
      const Point page = orientation == DocumentMat::Vertical ? Point{12, 24} : Point{24, 12};
      for (const Point corner : {Point{}, Point{page.x, 0}, Point{0, page.y}, page}) {
        const Point usual = plain.ToDevice(corner * kUnitsPerInch), now = measured.ToDevice(corner * kUnitsPerInch);
        const std::string where = offered->GetBrand().shortName + std::string(" at ") + testing::PrintToString(corner);
        EXPECT_NEAR(std::abs(usual.x) < 1e-6 ? now.x : 0, 0, 1e-6) << where;
        EXPECT_NEAR(std::abs(usual.y) < 1e-6 ? now.y : 0, 0, 1e-6) << where;
      }
    }
  }
}
