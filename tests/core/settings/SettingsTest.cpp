#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <map>

#include "core/files/VyrnAppFolders.h"
#include "core/settings/RoundLengths.h"
#include "core/settings/SharedSettings.h"
#include "core/settings/VyrnAppSettings.h"

namespace {
class Settings : public testing::Test {
 protected:
  Settings() { folder.CreateFolder(); }
  ~Settings() override { folder.DeleteFile(); }

  std::string Read() const { return std::string(ZR_AsText(file.ReadWholeFile().value_or(Bytes()))); }
  CZR_VyrnAppSettings Load() const {
    CZR_VyrnAppSettings settings(file);
    settings.Load();
    return settings;
  }

  const CZR_Path folder{
      (std::filesystem::temp_directory_path() / ("zandrel-set-" + std::to_string(getpid()))).native()};
  const CZR_Path file = CZR_Path().SetInFolder("settings", folder);
};
}  // namespace

TEST_F(Settings, ComeBackAsTheyWere) {
  CZR_PrefsManager prefs(file);
  prefs.Set("bool", true);
  prefs.Set("long", -5);
  prefs.Set("double", 0.1);
  prefs.Set("text", "a \"b\" \\n\nc = d");
  prefs.Set("data", Bytes{0, 10, 255});
  prefs.Set("grey", "g;0.500000;1.000000;");
  prefs.Set("other", "x;1;2;");
  CZR_Color ink;
  ink.SetColorMode(CZR_Color::kCmyk);
  ink.SetCMYK(0.1, 0.2, 0.3, 0.4);
  prefs.Set("ink", ink);
  ASSERT_TRUE(prefs.Save());

  CZR_PrefsManager read(file);
  read.Load();
  bool flag = false;
  long number = 0;
  double real = 0;
  CZR_String text;
  Bytes data;
  CZR_Color color;
  EXPECT_TRUE(read.Get("bool", flag) && flag);
  EXPECT_TRUE(read.Get("long", number) && number == -5);
  EXPECT_TRUE(read.Get("double", real) && real == 0.1);
  EXPECT_TRUE(read.Get("text", text) && text == "a \"b\" \\n\nc = d");
  EXPECT_TRUE(read.Get("data", data) && data == (Bytes{0, 10, 255}));
  EXPECT_TRUE(read.Get("ink", color) && color == ink);
  EXPECT_FALSE(read.Get("other", color));
  EXPECT_EQ(color, ink);
  EXPECT_TRUE(read.Get("grey", color) && color.GetRGB() == (Rgb{0.5, 0.5, 0.5}));
  EXPECT_FALSE(read.Get("text", number) || read.Get("long", flag) || read.Get("none", text));
}

TEST_F(Settings, TwoProgramsLoseNothing) {
  CZR_VyrnAppSettings one = Load(), two = Load();
  one.show_grid = false;
  one.angle_constrain = 30;
  ASSERT_TRUE(one.Save());
  two.nudge_increment = 0.5;
  two.uimode = 1;
  ASSERT_TRUE(two.Save());
  two.outlines_only = true;
  ASSERT_TRUE(two.Save());

  one.favorite_fonts = {"A", "B"};
  two.favorite_fonts = {"C"};
  ASSERT_TRUE(one.Save() && two.Save());
  one.favorite_fonts = {"B"};
  ASSERT_TRUE(one.Save());
  two.favorite_fonts = {"C", "D"};
  ASSERT_TRUE(two.Save());

  const CZR_VyrnAppSettings all = Load();
  EXPECT_FALSE(all.show_grid);
  EXPECT_EQ(all.angle_constrain, 30);
  EXPECT_EQ(all.nudge_increment, 0.5);
  EXPECT_EQ(all.uimode, 1);
  EXPECT_TRUE(all.outlines_only);
  EXPECT_TRUE(all.show_rulers);
  EXPECT_EQ(all.favorite_fonts, (std::vector<CZR_String>{"B", "C", "D"}));
}

TEST_F(Settings, DamageCostsNothing) {
  CZR_VyrnAppSettings settings = Load();
  settings.lang_code = "DE";
  settings.import_dxf_scale = 8;
  ASSERT_TRUE(settings.Save());
  const std::string whole = Read();
  std::vector<std::string> damaged;
  for (std::size_t length = 0; length < whole.size(); ++length) damaged.push_back(whole.substr(0, length));
  damaged.emplace_back(whole.size(), '\0');
  for (const std::string& text : damaged) {
    std::ofstream(file.GetPath()) << text;
    const CZR_VyrnAppSettings loaded = Load();
    ASSERT_EQ(loaded.lang_code, "DE") << text.size();
    ASSERT_EQ(loaded.import_dxf_scale, 8) << text.size();
  }
  EXPECT_TRUE(Load().Save());
  EXPECT_EQ(Read(), whole);

  // Not writable: the file stays, and the change waits for the next time.
  const CZR_Path away = CZR_Path(folder.GetPath() + ".away");
  std::filesystem::rename(folder.GetPath().c_str(), away.GetPath().c_str());
  ASSERT_TRUE(folder.WriteWholeFile(""));
  settings.show_grid = false;
  EXPECT_EQ(settings.Save().error, ENOTDIR);  // for whoever tells of it
  folder.DeleteFile();
  std::filesystem::rename(away.GetPath().c_str(), folder.GetPath().c_str());
  EXPECT_TRUE(settings.Save());
  EXPECT_FALSE(Load().show_grid);
}

TEST_F(Settings, DeletedWorkspacesStayDeleted) {
  CZR_VyrnAppSettings settings = Load();
  for (const char* name : {"one", "two", "three"}) {
    CZR_VyrnWorkspaceLayout layout;
    layout.name = name;
    layout.splits.resize(layout.name.size());
    layout.panels[CZR_VyrnWorkspaceLayout::Hints].frame.height = 7;
    settings.AddWorkspaceLayout(layout);
  }
  EXPECT_EQ(settings.current_workspace, 102);
  settings.favorite_fonts = {"A", "B"};
  ASSERT_TRUE(settings.Save());

  settings = Load();
  settings.RemoveWorkspaceLayout(0);
  settings.favorite_fonts = {"B"};
  EXPECT_EQ(settings.current_workspace, 101);
  ASSERT_TRUE(settings.Save());

  settings = Load();
  ASSERT_EQ(settings.workspaces.size(), 2u);
  EXPECT_EQ(settings.workspaces[0].name, "two");
  EXPECT_EQ(settings.FindWorkspaceLayout("THREE"), &settings.workspaces[1]);
  EXPECT_EQ(settings.workspaces[1].splits.size(), 5u);
  EXPECT_EQ(settings.workspaces[1].panels[CZR_VyrnWorkspaceLayout::Hints].frame.height, 7);
  EXPECT_EQ(settings.favorite_fonts, (std::vector<CZR_String>{"B"}));
  EXPECT_THAT(Read(), testing::Not(testing::HasSubstr("w2_")));
}

TEST_F(Settings, TheInstallersLanguageCountsOnceAndLasts) {
  const CZR_Path setup = CZR_Path().SetInFolder("Setup_Lang.xml", folder);
  ASSERT_TRUE(setup.WriteWholeFile("pt_br;and more"));
  CZR_VyrnAppSettings settings(file);
  settings.ReadSetupLanguageFile(setup);
  EXPECT_FALSE(setup.FileExists());
  settings.Load();
  EXPECT_EQ(settings.lang_code, "PT-BR");
  ASSERT_TRUE(settings.Save());
  EXPECT_EQ(CZR_VyrnAppSettings(file).lang_code, "PT-BR");
  EXPECT_EQ(settings.GetHelpFilePath("Help", folder).GetFilename(), "Help.html");
  ASSERT_TRUE(CZR_Path().SetInFolder("Help_PT-BR.html", folder).WriteWholeFile(""));
  EXPECT_EQ(settings.GetHelpFilePath("Help", folder).GetFilename(), "Help_PT-BR.html");
}

TEST_F(Settings, AFirstStartBeginsWithThoseOfTheMachine) {
  const CZR_Path machine = CZR_Path().SetInFolder("zandrel", folder), own = CZR_Path().SetInFolder("own", folder);
  ASSERT_TRUE(machine.CreateFolder() && own.CreateFolder());
  setenv("XDG_CONFIG_DIRS", ("/nowhere:" + folder.GetPath()).c_str(), 1);
  CZR_PrefsManager shared(CZR_Path().SetInFolder("settings", machine));
  shared.Set("export_dpi", 300);
  ASSERT_TRUE(shared.Save());
  const CZR_Path target = CZR_Path().SetInFolder("settings", own);
  for (const long kept : {300, 90}) {
    ZR_BeginWithMachineSettings(target);
    CZR_VyrnAppSettings settings(target);
    settings.Load();
    EXPECT_EQ(settings.export_dpi, kept);
    settings.export_dpi = 90;
    ASSERT_TRUE(settings.Save());
  }
  unsetenv("XDG_CONFIG_DIRS");
}

TEST_F(Settings, ANewUserOfAClassroomGetsTheCuttersAsTheyWereSetUp) {
  const CZR_VyrnAppFolders& folders = GetAppFolders();
  ASSERT_TRUE(folders.CreateFolders());
  const CZR_Path presets = CZR_Path().SetInFolder("Roland", folders[AppFolder::Presets]);
  const CZR_Path port = CZR_Path().SetInFolder("Roland.dat", folders[AppFolder::Prefs]),
                 force = CZR_Path().SetInFolder("Karton 200 g", presets);
  ASSERT_TRUE(presets.CreateFolder() && port.WriteWholeFile("port\n") && force.WriteWholeFile("force"));
  ASSERT_TRUE(ZR_CopySettingsToSharedLocation());
  const CZR_Path machine = CZR_Path().SetInFolder("zandrel", folder);
  ASSERT_TRUE(machine.CreateFolder() && ZR_GetSharedSettings().CopyFileTo(machine, true));
  ASSERT_TRUE(presets.DeleteFolder(true) && port.WriteWholeFile("own"));

  setenv("XDG_CONFIG_DIRS", folder.GetPath().c_str(), 1);
  ZR_BeginWithMachineSettings(file);
  unsetenv("XDG_CONFIG_DIRS");
  EXPECT_EQ(force.ReadWholeFile(), ZR_AsBytes("force"));
  EXPECT_EQ(port.ReadWholeFile(), ZR_AsBytes("own"));
  EXPECT_EQ(Read().find("cutter_file"), std::string::npos);
}

TEST_F(Settings, SecretsAreSealedAndCanBeCleared) {
  CZR_VyrnAppSettings settings = Load();
  settings.wi_val = "open sesame";
  settings.share_accounts[1] = {.user = "Ali", .token = "forty", .data = {1, 2}};
  ASSERT_TRUE(settings.Save());
  const std::string written = Read();
  EXPECT_THAT(written, testing::Not(testing::ContainsRegex("sesame|forty")));
  EXPECT_EQ(Load().wi_val, settings.wi_val);
  EXPECT_EQ(Load().share_accounts, settings.share_accounts);
  ASSERT_TRUE(settings.Save());
  EXPECT_EQ(Read(), written);

  // One that does not open stays; one that the user clears goes.
  CZR_PrefsManager prefs(file);
  prefs.Load();
  prefs.Set("wi_val", Bytes(60));
  ASSERT_TRUE(prefs.Save());
  settings = Load();
  EXPECT_EQ(settings.wi_val, "");
  settings.share_accounts = {};
  ASSERT_TRUE(settings.Save());
  EXPECT_THAT(Read(), testing::HasSubstr("wi_val"));
  EXPECT_THAT(Read(), testing::Not(testing::ContainsRegex("Ali|stoken|user_ds")));
}

TEST(RoundLengths, AreThoseThatNobodyHasChosen) {
  constexpr auto kSetting = &OutlineSettings::weed_bo;
  const auto inMillimetres = [](double inches) { return ZR_RoundIn(Unit::Millimetre, inches) * 25.4; };
  for (const auto& [inches, millimetres] : std::map<double, double>{{0.01, 0.25},
                                                                    {0.05, 1.25},
                                                                    {0.1, 2.5},
                                                                    {0.2, 5},
                                                                    {0.5, 12.5},
                                                                    {1, 25},
                                                                    {3, 75},
                                                                    {6, 150},
                                                                    {-0.2, -5},
                                                                    {0, 0}})
    EXPECT_NEAR(inMillimetres(inches), millimetres, 1e-9) << inches;
  EXPECT_EQ(ZR_RoundIn(Unit::Inch, 0.2), 0.2);

  EXPECT_NEAR(ZR_GetLength(kSetting, 0.2, Unit::Centimetre), 0.5 / 2.54, 1e-12);
  EXPECT_EQ(ZR_GetLength(kSetting, 0.21, Unit::Centimetre), 0.21);
  const double chosen = ZR_AsChosen(kSetting, 5.08 / 25.4);
  EXPECT_EQ(ZR_GetLength(kSetting, chosen, Unit::Millimetre), chosen);
  EXPECT_NEAR(chosen, 0.2, 1e-12);
}
