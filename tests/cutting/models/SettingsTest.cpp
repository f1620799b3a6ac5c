#include <gmock/gmock.h>

#include <regex>

#include "core/files/VyrnAppFolders.h"
#include "core/settings/PrefsManager.h"
#include "cutting/models/VyrnCutterList.h"
#include "cutting/models/VyrnPenManager.h"

namespace {

using Preset = CZR_VyrnCutMaterialPreset;
using testing::ElementsAre;

CZR_Path FileIn(AppFolder folder, const char* name) { return CZR_Path().SetInFolder(name, GetAppFolders()[folder]); }

std::vector<std::string> Names(const auto& presets) {
  std::vector<std::string> names;
  for (const auto* preset : presets) names.push_back(preset->name);
  return names;
}

class Settings : public testing::Test {
 protected:
  Settings() {
    GetAppFolders().CreateFolders();
    AddInstallerBundleCutters(catalogue);
  }
  ~Settings() override {
    for (const AppFolder folder : {AppFolder::Prefs, AppFolder::Presets, AppFolder::Pens})
      GetAppFolders()[folder].EmptyFolder(true);
  }
  CZR_VyrnCutter Start(const char* brand) { return CZR_VyrnCutter(catalogue.FindByShortName(brand)->GetBrand()); }

  CZR_VyrnCutterList catalogue;
};

}  // namespace

TEST_F(Settings, ModelPortToolsAndPresetsSurviveARestart) {
  for (const auto& [brand, model] :
       {std::pair("plottergeneric", "DMPL"), {"kov", "Calder II 52"}, {"kovdreyiicr", "Drey II-CR"}}) {
    CZR_VyrnCutter before = Start(brand);
    ASSERT_TRUE(before.SelectModelByName(model));
    CZR_VyrnCutterSettings& old = before.GetSettings();
    old.portKind = PortKind::Printer;
    old.ApplyConnection({.kind = PortKind::Printer, .name = "A & \"B\""});
    old.line.baud = 14400;
    old.advance = 0.1;
    old.GetRegMarks()->SetSize(12);
    old.GetRegMarks()->SetUseSegmentsY(true);
    old.GetBladePresets().InsertUserPreset({"60°", Preset::Cut, BladeValues::Offset, 22});
    Preset felt{.name = "Felt", .blade = "60°", .defined = PresetValues::Blade};
    std::int64_t number = 2;
    for (const ToolValue& value : kToolValues) felt.*value.preset = number++, felt.defined |= value.bit;
    old.SetMaterialPreset(old.GetTool(0), *old.GetMaterialPresets().InsertUserPreset(felt));
    old.GetTool(0).overcut = 7.5;
    old.SetToolKind(0, Preset::Draw);
    ASSERT_TRUE(before.SavePrefs() && before.SavePresets());

    const CZR_VyrnCutter after = Start(brand);
    const CZR_VyrnCutterSettings& now = after.GetSettings();
    const auto& tool = now.GetTool(0, Preset::Cut);
    EXPECT_EQ(after.GetModelName(), model);
    EXPECT_EQ(now.GetPort().GetLabel(), "A & \"B\"");
    EXPECT_EQ(std::tuple(now.line.baud, now.advance, now.GetRegMarks()->GetValues().size), std::tuple(14400, 0.1, 12));
    EXPECT_FALSE(now.GetRegMarks()->GetValues().useSegmentsY);
    EXPECT_TRUE(now.GetTool(0).Draws());
    EXPECT_EQ(std::tuple(tool.bladeOffset, tool.overcut), std::tuple(22, 7.5));
    EXPECT_EQ(now.GetMaterialPreset(tool).name + now.GetBladePreset(tool).name, "Felt60°");
    for (const ToolValue& value : kToolValues) {
      EXPECT_EQ(tool.*value.tool, felt.*value.preset) << value.inCutter;
      EXPECT_EQ(now.GetMaterialPreset(tool).*value.preset, felt.*value.preset) << value.inPresets;
    }
  }
  EXPECT_THAT(
      std::string(ZR_AsText(FileIn(AppFolder::Presets, "kov/Cut_Calder II 24.xml").ReadWholeFile().value())),
      testing::HasSubstr(R"(<preset name="Felt" speed="4" pressure="2" type="cut" h="60°" bd="10" qi="9" mc="8" )"
                         R"(szd="11" ezd="12" msp="5" prssc="3" plsp="6" lfsp="7")"));
}

TEST_F(Settings, AMeasuredAxisAndTheSlowestSpeedSurviveARestart) {
  const CZR_VyrnCutter graphtec = Start("graphtec");
  graphtec.GetSettings().stepsPerInch = {260, 254};
  ASSERT_TRUE(graphtec.SavePrefs());
  EXPECT_EQ(Start("graphtec").GetSettings().stepsPerInch, (Steps{260, 254}));
  // 0.010 mm are 2540 steps an inch; who had measured something has set that right, and keeps it.
  for (const auto& [stored, steps] :
       {std::pair(Steps{2032, 2032}, Steps{2540, 2540}), {{2040, 2032}, {2040, 2032}}, {{2544, 2540}, {2544, 2540}}}) {
    graphtec.GetSettings().nominalSteps = 2032;
    graphtec.GetSettings().stepsPerInch = stored;
    ASSERT_TRUE(graphtec.SavePrefs());
    ASSERT_TRUE(Start("graphtec").SavePrefs());
    EXPECT_EQ(Start("graphtec").GetSettings().stepsPerInch, steps);
  }
  graphtec.GetSettings().language = CommandLanguage::Hpgl;
  ASSERT_TRUE(graphtec.SavePrefs());
  EXPECT_EQ(Start("graphtec").GetSettings().stepsPerInch, (Steps{1016, 1016})) << "it would cut a quarter of the size";
  CZR_VyrnCutter gs = Start("Roland");
  ASSERT_TRUE(gs.SelectModelByName("GS"));
  gs.GetSettings().GetTool(0).speed = 0;
  ASSERT_TRUE(gs.SavePrefs());
  EXPECT_EQ(Start("Roland").GetSettings().GetTool(0).speed, 0);
}

TEST_F(Settings, WhatIsDamagedIsDefaultAndTheRestIsKept) {
  FileIn(AppFolder::Prefs, "KOV.dat")
      .WriteWholeFile(R"(<xml><cutter_prefs c="other" m="Drey"/><cutter_prefs c="kov" m="None">
    <model n="Calder 24"><settings uix="0" uiy="500" cutmode="odd" aftercut_adv="nan" pens="true" box="1e30" boy="-0"/>
      <tool i="0" spc="0" prs="x" bl_off="-3" bl_ov="9" multic="1000000" preset_m="Gone"/><tool i="7" prs="5"/>
      <regmarks sz="1000" th="1" p2c_regmark="5" ty="g"/><connection last="8"><config bd="0" by="7"/></connection>
    </model></cutter_prefs></xml>)");
  FileIn(AppFolder::Presets, "kov").CreateFolder();
  FileIn(AppFolder::Presets, "kov/Blade_Calder 24.xml").WriteWholeFile("<xml><blade_presets><preset name=");
  FileIn(AppFolder::Presets, "kov/Cut_Calder 24.xml").WriteWholeFile(R"(<xml><cut_material_presets><preset/>
    <preset name="Cut" speed="0x10" pressure="much"/><preset name="Cut"/><preset name="&lt; Custom Cut Preset &gt;"/>
    <preset name="apple" type="draw"/></cut_material_presets></xml>)");
  const CZR_VyrnCutter cutter = Start("kov");
  CZR_VyrnCutterSettings& settings = cutter.GetSettings();
  const auto& tool = settings.GetTool(0);
  const MarkValues& marks = settings.GetRegMarks()->GetValues();
  EXPECT_EQ(cutter.GetModelName(), "Calder 24");
  EXPECT_EQ(settings.stepsPerInch, (Steps{1016, 500}));
  EXPECT_EQ(std::tuple(settings.GetCutMode(false), settings.advance, settings.separatePens, settings.originOffset.x),
            std::tuple(CutMode::Origin, 1, true, 0));
  EXPECT_EQ(std::tuple(tool.speed, tool.pressure, tool.bladeOffset, tool.overcut, tool.multiCut),
            std::tuple(10, 10, 12, 9, 1));
  EXPECT_EQ(std::tuple(marks.size, marks.thickness, marks.placement, marks.offsetType),
            std::tuple(15, 1, MarkPlacement::Four, MarkOffsetType::InsideMat));
  EXPECT_EQ(std::tuple(settings.portKind, settings.line.baud, settings.line.dataBits),
            std::tuple(PortKind::Usb, 9600, 7));
  EXPECT_EQ(settings.GetMaterialPreset(tool).overcut, 9);

  settings.LoadPresets(FileIn(AppFolder::Presets, "kov"));  // a second time
  const CZR_VyrnCutMaterialPresetManager& presets = settings.GetMaterialPresets();
  EXPECT_THAT(Names(presets.List()),
              ElementsAre("Cut", "Pen", kCustomPresetNames[0], kCustomPresetNames[1], "apple", "Cut *", "Cut **"));
  EXPECT_THAT(Names(presets.List(PresetMode::Draw)),
              ElementsAre("Pen", kCustomPresetNames[0], kCustomPresetNames[1], "apple"));
  EXPECT_EQ(presets.FindByName("Cut *")->defined, PresetValues::Speed);
  EXPECT_EQ(presets.FindByName("Cut *")->speed, 16);
  settings.ResetToDefaults();
  EXPECT_EQ(std::tuple(settings.stepsPerInch.y, settings.separatePens), std::tuple(1016, true));
}

TEST_F(Settings, PresetsOfEarlierVersionsComeAlong) {
  FileIn(AppFolder::Presets, "Cut_Calder 24.xml")
      .WriteWholeFile(R"(<xml><cut_material_presets><preset name="Felt" speed="7"/></cut_material_presets></xml>)");
  for (const int speed : {7, 8}) {
    const CZR_VyrnCutter cutter = Start("kov");
    CZR_VyrnCutMaterialPresetManager& presets = cutter.GetSettings().GetMaterialPresets();
    ASSERT_TRUE(presets.FindByName("Felt"));
    EXPECT_EQ(presets.FindByName("Felt")->speed, speed);
    presets.DeletePreset("Felt");
    presets.InsertUserPreset(ZR_MakeMaterialPreset("Felt", 8, 5, Preset::Cut));
    ASSERT_TRUE(cutter.SavePresets());
  }
}

TEST_F(Settings, OfADamagedFileWhatCanBeReadStaysAndAllIsKeptBesideIt) {
  const CZR_Path prefs = FileIn(AppFolder::Prefs, "KOV.dat"),
                 presets = FileIn(AppFolder::Presets, "kov/Cut_Calder 24.xml"),
                 pens = FileIn(AppFolder::Pens, "my.pens");
  const auto add = [](const CZR_VyrnCutter& cutter, const char* name) {
    cutter.GetSettings().GetMaterialPresets().InsertUserPreset(ZR_MakeMaterialPreset(name, 5, 5, Preset::Cut));
    ASSERT_TRUE(cutter.SavePresets() && cutter.SavePrefs());
  };
  const CZR_VyrnCutter before = Start("kov");
  before.GetSettings().advance = 0.25;
  add(before, "Felt");
  CZR_VyrnPenSet set;
  set.AddPen({CZR_Color(1, 2, 3), "Ink"});
  ASSERT_TRUE(set.SaveFile(pens));
  std::map<CZR_String, std::string> cut;
  for (const CZR_Path& file : {prefs, presets, pens}) {
    const std::string whole(ZR_AsText(file.ReadWholeFile().value()));
    cut[file.GetPath()] = whole.substr(0, whole.rfind("</"));
    file.WriteWholeFile(cut[file.GetPath()]);
  }

  add(Start("kov"), "Vinyl");
  ASSERT_TRUE(set.LoadFile(pens) && set.SaveFile(pens));
  const CZR_VyrnCutter after = Start("kov");
  EXPECT_EQ(after.GetSettings().advance, 0.25);
  const std::vector<std::string> names = Names(after.GetSettings().GetMaterialPresets().List());
  EXPECT_THAT(std::span(names).subspan(4), ElementsAre("Felt", "Vinyl"));
  for (const auto& [file, content] : cut)
    EXPECT_EQ(ZR_AsText(CZR_Path(file + ".damaged").ReadWholeFile().value_or(Bytes())), content) << file;
}

TEST_F(Settings, TwoRunningProgramsKeepEachOthersPresets) {
  const auto add = [](const CZR_VyrnCutter& cutter, const char* name, long value) {
    CZR_VyrnCutterSettings& settings = cutter.GetSettings();
    settings.GetBladePresets().InsertUserPreset({name, Preset::Cut, BladeValues::Offset, value});
    settings.GetMaterialPresets().InsertUserPreset(ZR_MakeMaterialPreset(name, value, value, Preset::Cut));
    ASSERT_TRUE(cutter.SavePresets());
  };
  add(Start("kov"), "Old", 1);
  const CZR_VyrnCutter one = Start("kov"), other = Start("kov");
  one.GetSettings().GetTool(0);
  other.GetSettings().GetTool(0);  // both have read the files
  add(one, "Vinyl", 2);
  add(other, "Felt", 3);
  add(one, "Paper", 4);
  other.GetSettings().DeleteMaterialPreset("Old");
  other.GetSettings().DeleteBladePreset("Old");
  add(other, "Vinyl", 5);
  add(one, "Card", 6);

  const CZR_VyrnCutter next = Start("kov");
  const CZR_VyrnCutterSettings& settings = next.GetSettings();
  const std::vector<CZR_String> blades = settings.ListBlades();
  EXPECT_THAT(std::span(blades).subspan(3), ElementsAre("Card (0.15 mm)", "Felt (0.07 mm)", "Paper (0.10 mm)",
                                                        "Vinyl (0.05 mm)", "Vinyl * (0.12 mm)"));
  const std::vector<std::string> materials = Names(settings.GetMaterialPresets().List());
  EXPECT_THAT(std::span(materials).subspan(4), ElementsAre("Card", "Felt", "Paper", "Vinyl", "Vinyl *"));
  EXPECT_EQ(settings.GetMaterialPresets().FindByName("Vinyl *")->speed, 5);
}

TEST_F(Settings, AToolKeepsTheValuesOfADeletedPreset) {
  const CZR_VyrnCutter cutter = Start("kov");
  CZR_VyrnCutterSettings& settings = cutter.GetSettings();
  auto& tool = settings.GetTool(0);
  for (const char* const name : {"b", "A", "c"})
    settings.GetBladePresets().InsertUserPreset({name, Preset::Cut, BladeValues::Offset, 40});
  EXPECT_THAT(settings.ListBlades(), ElementsAre("Blade (0.30 mm)", "Pen", kCustomPresetNames[0], "A (1.00 mm)",
                                                 "b (1.00 mm)", "c (1.00 mm)"));
  tool.SetBladePreset(*settings.GetBladePresets().FindUserByName("a"));
  settings.SetMaterialPreset(
      tool, *settings.GetMaterialPresets().InsertUserPreset(ZR_MakeMaterialPreset("Felt", 3, 44, Preset::Cut)));
  EXPECT_FALSE(settings.DeleteMaterialPreset("Cut"));
  EXPECT_TRUE(settings.DeleteMaterialPreset("Felt") && settings.DeleteBladePreset("A"));
  EXPECT_EQ(tool.materialPreset, kCustomPresetNames[0]);
  settings.SetMaterialPreset(tool, *settings.GetMaterialPresets().FindByName("Cut"));
  settings.SetMaterialPreset(tool, settings.GetMaterialPresets().GetCustom(Preset::Cut));
  EXPECT_EQ(std::tuple(tool.speed, tool.pressure, tool.bladeOffset), std::tuple(3, 44, 40));
}

TEST_F(Settings, AfterAThickMaterialTheMakersPresetsCutOnceAgain) {
  for (const char* const brand : {"silverbullet", "blackcat", "silhouette", "graphtec"}) {
    const CZR_VyrnCutter cutter = Start(brand);
    CZR_VyrnCutterSettings& settings = cutter.GetSettings();
    settings.GetTool(0).multiCut = 3;
    settings.SetMaterialPreset(settings.GetTool(0), settings.GetMaterialPresets().GetDefault(Preset::Cut));
    EXPECT_EQ(settings.GetTool(0).multiCut, 1) << brand;
  }
}

TEST_F(Settings, AnObjectsOwnSpeedsAndForceStayWithinWhatTheModelTakes) {
  auto another = ZR_MakeMaterialPreset("Another's", 9999, 9999, Preset::Cut);
  another.moveSpeed = another.plungeSpeed = another.liftSpeed = 9999;
  another.defined |= PresetValues::MoveSpeed | PresetValues::PlungeSpeed | PresetValues::LiftSpeed;
  for (const CZR_VyrnCutter* const offered : catalogue.GetCutters()) {
    CZR_VyrnCutter cutter(offered->GetBrand());
    for (std::size_t model = 0; cutter.SetModelIndex(model); ++model) {
      SCOPED_TRACE(cutter.GetCompanyName() + " " + cutter.GetModelName());
      const CutterModel& row = cutter.GetBrand().models[model];
      const auto& usual = cutter.GetSettings().GetTool(0, Preset::Cut);
      const auto tool = cutter.GetSettings().GetToolWith(0, another);
      EXPECT_LE(tool.speed, std::max<std::int64_t>({row.speeds.most, 40, usual.speed}));
      EXPECT_LE(std::max({tool.moveSpeed, tool.plungeSpeed, tool.liftSpeed}),
                std::max<std::int64_t>({row.speeds.most, 40, usual.moveSpeed}));
      EXPECT_LE(tool.pressure, std::max<std::int64_t>(row.pressures.most, usual.pressure));
    }
  }
}

// A project may be a stranger's.
TEST_F(Settings, AProjectsMaterialIsTakenWithinWhatEachModelTakes) {
  for (const CZR_VyrnCutter* const offered : catalogue.GetCutters()) {
    CZR_VyrnCutter cutter(offered->GetBrand());
    for (std::size_t model = 0; cutter.SetModelIndex(model) && !cutter.GetBrand().IsLaser(); ++model) {
      SCOPED_TRACE(cutter.GetPlanKey());
      const CutterModel& row = cutter.GetModel();
      CZR_VyrnCutterSettings there(row), here(row);
      const bool hasForce = HasAny(row.traits->flags, ModelFlags::ForceSlider);
      there.cutMode = CutMode::Origin;
      there.SetToolKind(0, Preset::Draw);
      there.GetTool(0).pressure = hasForce ? row.pressures.most : there.GetTool(0).pressure;
      there.GetTool(0).materialPreset = "Not here";
      there.GetTool(0, Preset::Cut).takesAllLines = true;
      CZR_String material = there.DescribeMaterial();
      here.TakeMaterial(material);
      material.ReplaceAll("Not here", "&lt; Custom Draw Preset &gt;\" preset_a=\"Not here");
      EXPECT_EQ(material, here.DescribeMaterial());

      std::string spoilt = std::regex_replace(std::string(material), std::regex(R"(="\d+")"), "=\"999999\"");
      spoilt = std::regex_replace(spoilt, std::regex(R"( (i|tool)="\d+")"), " $1=\"0\"");
      here.TakeMaterial(spoilt);
      const auto& tool = here.GetTool(0);
      const auto& usual = there.GetTool(0);
      EXPECT_LE(std::max(tool.pressure, tool.secondPressure),
                std::max<std::int64_t>({row.pressures.most, usual.pressure, usual.secondPressure}));
      EXPECT_LE(std::max({tool.speed, tool.moveSpeed, tool.plungeSpeed, tool.liftSpeed}),
                std::max<std::int64_t>({row.speeds.most, 40, usual.speed, usual.moveSpeed}));
      EXPECT_LE(std::max(tool.startDepth, tool.endDepth), here.GetDeepestDepth());
      EXPECT_LE(tool.multiCut, 20);
    }
  }
}

// Names at the top of a mat of 600 mm began 449 mm into the film.
TEST_F(Settings, OnARollAJobBeginsAtTheOriginUntilTheUserChooses) {
  const auto place = [this](const char* brand, bool meetsOthers) {
    return Start(brand).GetSettings().GetCutMode(meetsOthers);
  };
  EXPECT_EQ(place("silhouette_cameo3", false), CutMode::Wysiwyg);
  for (const bool wasSaved : {false, true}) {
    EXPECT_EQ(place("plottergeneric", false), CutMode::Origin) << wasSaved;
    EXPECT_EQ(place("plottergeneric", true), CutMode::Wysiwyg) << "tiles and prints";
    CZR_VyrnCutter cutter = Start("plottergeneric");
    cutter.GetSettings().GetTool(0).speed = 7;
    ASSERT_TRUE(cutter.SavePrefs());
  }
  CZR_VyrnCutter cutter = Start("plottergeneric");
  cutter.GetSettings().cutMode = CutMode::Wysiwyg;
  ASSERT_TRUE(cutter.SavePrefs());
  EXPECT_EQ(place("plottergeneric", false), CutMode::Wysiwyg);
  const CZR_String ofProject = CZR_VyrnCutterSettings(cutter.GetModel()).DescribeMaterial();
  cutter.GetSettings().TakeMaterial(ofProject);
  EXPECT_EQ(cutter.GetSettings().GetCutMode(false), CutMode::Origin) << "a project is cut as on the day before";
}

// A window may be left, or the program die, at any moment.
TEST_F(Settings, OnlyAJobKeepsWhatItsWindowsChange) {
  for (const bool isSent : {false, true}) {
    CZR_VyrnCutter cutter = Start("plottergeneric");
    CZR_VyrnCutterSettings& settings = cutter.GetSettings();
    const Preset felt = ZR_MakeMaterialPreset("Felt", 3, 44, Preset::Cut);
    settings.SetMaterialPreset(settings.GetTool(0), *settings.GetMaterialPresets().InsertUserPreset(felt));
    const long force = settings.GetTool(0).pressure;
    cutter.BeginEdit();
    settings.GetTool(0).pressure = force + 7;
    settings.GetTool(0).materialPreset = kCustomPresetNames[0];
    settings.KeepCustomValues(settings.GetTool(0));
    settings.cutMode = CutMode::Center;
    settings.portKind = PortKind::Printer;
    settings.headOrigin = {5, 6};
    settings.DeleteMaterialPreset("Felt");
    ASSERT_TRUE(cutter.SavePrefs());
    EXPECT_EQ(Start("plottergeneric").GetSettings().GetTool(0).pressure, force) << "it is not the cutter's yet";
    if (isSent) cutter.KeepEdit(settings);
    settings.GetTool(0).pressure = 1;
    cutter.EndEdit();
    ASSERT_TRUE(cutter.SavePrefs());
    const CZR_VyrnCutter next = Start("plottergeneric");
    for (const CZR_VyrnCutterSettings* const its : {&std::as_const(settings), &std::as_const(next.GetSettings())}) {
      EXPECT_EQ(its->GetTool(0).pressure, force + 7 * isSent);
      EXPECT_EQ(its->GetMaterialPreset(its->GetTool(0)).pressure, force + 7 * isSent) << "the custom entry";
      EXPECT_EQ(its->GetCutMode(false), isSent ? CutMode::Center : CutMode::Origin);
      EXPECT_EQ(its->portKind, PortKind::Printer);
      EXPECT_EQ(its->hasCut, isSent);
    }
    EXPECT_EQ(settings.headOrigin, (Steps{5, 6}));
  }
}

TEST_F(Settings, TwoCopiesOfTheProgramKeepWhatEachHasSet) {
  CZR_VyrnCutter first = Start("kov"), second = Start("kov");
  ASSERT_TRUE(first.SelectModelByName("Calder 24") && second.SelectModelByName("Calder 24"));
  const long force = first.GetSettings().GetTool(0).pressure;
  first.BeginEdit();  // its Cut window is open
  first.GetSettings().GetTool(0).pressure = force + 7;

  CZR_VyrnCutterSettings& theirs = second.GetSettings();
  theirs.stepsPerInch = {1026, 1016};  // measured
  const Preset felt = ZR_MakeMaterialPreset("Felt", 3, 44, Preset::Cut);
  theirs.SetMaterialPreset(theirs.GetTool(0), *theirs.GetMaterialPresets().InsertUserPreset(felt));
  ASSERT_TRUE(second.SavePresets() && second.SavePrefs());

  ASSERT_TRUE(first.SavePrefs());
  EXPECT_EQ(first.GetSettings().stepsPerInch, (Steps{1026, 1016})) << "the next job must come out right";
  EXPECT_EQ(first.GetSettings().GetTool(0).pressure, force + 7);
  first.EndEdit();
  ASSERT_TRUE(first.SelectModelByName("Calder 24LX"));
  first.GetSettings().stepsPerInch = {1000, 1000};
  ASSERT_TRUE(first.SavePrefs() && second.SavePrefs());

  CZR_VyrnCutter next = Start("kov");
  ASSERT_TRUE(next.SelectModelByName("Calder 24"));
  EXPECT_EQ(next.GetSettings().stepsPerInch, (Steps{1026, 1016}));
  EXPECT_EQ(next.GetSettings().GetMaterialPreset(next.GetSettings().GetTool(0)).name, "Felt");
  ASSERT_TRUE(next.SelectModelByName("Calder 24LX"));
  EXPECT_EQ(next.GetSettings().stepsPerInch, (Steps{1000, 1000}));
}

TEST_F(Settings, AnOffsetOfOneSessionLastsUntilItsEnd) {
  for (const auto& [brand, offset] : {std::pair("knk_orbit", &CutterValues::laserOffset),
                                      {"skycut", &CutterValues::laserOffset},
                                      {"knk_force", &CutterValues::originOffset}}) {
    CZR_VyrnCutter cutter = Start(brand);
    cutter.GetSettings().*offset = {30, -20};
    for (int cut = 0; cut < 2; ++cut) {
      ASSERT_TRUE(cutter.SavePrefs());
      cutter.BeginEdit();
      EXPECT_EQ(cutter.GetSettings().*offset, (Steps{30, -20})) << brand << ", cut " << cut;
      cutter.EndEdit();
    }
    EXPECT_EQ(Start(brand).GetSettings().*offset, Steps{}) << brand;
  }
}

TEST_F(Settings, WhatCannotBeSavedSaysWhyAndIsTriedAgain) {
  CZR_VyrnCutter cutter = Start("plottergeneric");
  cutter.GetSettings().GetMaterialPresets().InsertUserPreset(ZR_MakeMaterialPreset("Felt", 3, 44, Preset::Cut));
  ASSERT_TRUE(cutter.GetPresetFolder().WriteWholeFile("no folder"));
  EXPECT_EQ(cutter.SavePresets().error, EEXIST);
  ASSERT_TRUE(cutter.GetPresetFolder().DeleteFile());
  EXPECT_TRUE(cutter.SavePresets());
  EXPECT_THAT(Names(Start("plottergeneric").GetSettings().GetMaterialPresets().List()), testing::Contains("Felt"));

  GetAppFolders()[AppFolder::Prefs].DeleteFolder(true);
  EXPECT_EQ(cutter.SavePrefs().error, ENOENT);
  GetAppFolders().CreateFolders();
}

TEST_F(Settings, TheTwoBrandsCalledKovStayApart) {
  CZR_PrefsManager prefs(CZR_Path().SetInTemporaryFolder("prefs"));
  UserCutters user(catalogue);
  for (const char* const brand : {"kov", "kovengraver"}) user.AddUnique(*catalogue.FindByShortName(brand));
  user.SetCurrent(user.GetAt(1));
  user.Save(prefs);
  UserCutters again(catalogue);
  again.Load(prefs);
  EXPECT_THAT(again.GetCutters(), testing::ElementsAreArray(user.GetCutters()));
  EXPECT_TRUE(again.GetCurrent()->GetBrand().IsLaser());
  EXPECT_FALSE(user.SavePrefsAndPresets());
  EXPECT_THAT(GetAppFolders()[AppFolder::Prefs].GetChildPaths(), testing::SizeIs(2));
  EXPECT_THAT(ZR_GetCatalogue(InstallerBundle::Kov), testing::SizeIs(4));
  EXPECT_THAT(ZR_GetCatalogue(InstallerBundle::Madrel), ElementsAre(again.GetCurrent()));
}

TEST_F(Settings, PensComeFromTheStandardSetFirst) {
  const CZR_Color odd(250, 10, 10);
  EXPECT_EQ(ZR_PenManager().FindNearestPen(odd)->name, "Red");
  CZR_VyrnPenSet mine;
  mine.name = "Mine & yours";
  mine.RenamePen(mine.AddPen({odd, "Old"})->id, "Odd");
  EXPECT_FALSE(mine.IsPenNameUnique("ODD"));
  ASSERT_TRUE(mine.SaveFile(FileIn(AppFolder::Pens, "a.PENS")) && mine.SaveFile(FileIn(AppFolder::Pens, "b.pens.bak")));
  FileIn(AppFolder::Pens, "c.pens")
      .WriteWholeFile("<xml><pen_set name='Standard'><pen r='0x1FF' name='Fire'/></pen_set></xml>");
  FileIn(AppFolder::Pens, "d.pens").WriteWholeFile("rubbish");

  CZR_VyrnPenManager pens;
  EXPECT_EQ(pens.FindNearestPen(odd), nullptr);
  pens.LoadFolder(GetAppFolders()[AppFolder::Pens]);
  ASSERT_THAT(pens.GetSets(), testing::SizeIs(2));
  EXPECT_EQ(pens.FindNearestPen(odd)->color, CZR_Color(255, 0, 0));
  EXPECT_TRUE(pens.DeleteSet(pens.GetSets().back().GetId()));
  EXPECT_EQ(pens.GetFirstPen(), pens.FindPen(odd, "Odd", "Mine & yours"));
  pens.FindSetById(pens.GetSets().back().GetId())->Rename("Ours");
  EXPECT_EQ(pens.FindPen(odd, "Odd", "Ours")->setName, "Ours");
  pens.DeleteSet(pens.GetSets().back().GetId());
  EXPECT_EQ(pens.AddPenToDefaultSet({odd, "New"})->setName, "<Other>");
}
