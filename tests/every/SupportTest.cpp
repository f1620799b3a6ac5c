// Help, updates, and the files that the support asks for.
#include <gmock/gmock.h>

#include "app/start/Markers.h"
#include "core/settings/SharedSettings.h"
#include "core/settings/VyrnAppSettings.h"
#include "tests/core/Outside.h"
#include "tests/core/WebServer.h"
#include "tests/every/Program.h"

namespace {

using namespace testing;

std::string Script(const std::string& lines) { return Program::Get().Run(lines); }
CZR_Path OnDesktop(const char* name) { return CZR_Path().SetOnDesktop(name); }

}  // namespace

TEST(Support, TheReportHasItsSectionsAndNoSecret) {
  Program::Get().OpenSample({});
  const CZR_Path file = OnDesktop("VYRN_SysInfo.txt");
  ASSERT_TRUE(file.DeleteFile() && file.CreateFolder());
  EXPECT_THAT(Script("command mSys"), AllOf(HasSubstr("cannot be written"), Not(HasSubstr("address"))));
  ASSERT_TRUE(file.DeleteFile());

  ZR_AppSettings().wi_val = "sesame";
  EXPECT_THAT(Script("command mSys"), AllOf(HasSubstr("is now on your desktop"), EndsWith("/Desktop\n")));
  ZR_AppSettings().wi_val = "";
  const CZR_String report = ContentOf(file);
  std::string headings;
  for (const CZR_String& line : report.Split("\n"))
    headings += line.starts_with('[') && line.ends_with(']') ? line : "";
  EXPECT_EQ(
      headings,
      "[SYSTEM][HOST][SCREEN][DRIVE][PREFS][DATA][FTDI][COM][USBPRINT][USB][BLUETOOTH][MAC USB][MAC USB IO][END]");
  EXPECT_THAT(report,
              AllOf(StartsWith("VYRN: 2;24\n[App]: /"), EndsWith("\n\n[END]"), Not(HasSubstr("sesame")),
                    ContainsRegex("\ncut material: [a-z]+\ntiles: 0\n\n\\[DATA\\]\n"),
                    ContainsRegex("\nRAM: [1-9][0-9]+ MB\n"), ContainsRegex("\n0: B; \\([0-9.]+, [0-9.]+\\), /")));
}

TEST(Support, MarkersActOnce) {
  Program::Get();
  const AppSettingsValues before = ZR_AppSettings();
  ASSERT_TRUE(OnDesktop("DoVyrnLog.txt").WriteWholeFile("") && OnDesktop("DoVyrnReset.txt").WriteWholeFile(""));
  for (const bool isFirst : {true, false}) {
    ZR_Settings<FileSettings>().export_dpi = 300;
    ZR_CheckLogMarker();
    ZR_LogStartStep(isFirst ? "First" : "Second");
    ZR_CheckResetMarker();
    ZR_EndStartLog();
    EXPECT_EQ(ZR_Settings<FileSettings>().export_dpi, isFirst ? 72 : 300);
    EXPECT_THAT(ContentOf(OnDesktop("VYRNLog.txt")),
                MatchesRegex("VYRN 2;24\nSystem: Linux .*\nHW: .*\nUser: .*\nApp: /.*\nDir: "
                             "/.*\n-{21}\n[0-9]{1,2}\\.[0-9]+ sec\n+First\n"));
  }
  static_cast<AppSettingsValues&>(ZR_AppSettings()) = before;
}

TEST(Support, HelpIsOpenedAndSettingsAreCopied) {
  EXPECT_THAT(Script("command help"), EndsWith("/res/Zandrel%20Help%2Epdf\n"));
  const AppSettingsValues before = ZR_AppSettings();
  ZR_AppSettings().wi_val = "sesame";
  ZR_Settings<GeneralSettings>().user_art_path = "/home/me";
  ZR_Settings<FileSettings>().export_dpi = 300;
  EXPECT_THAT(Script("command 803"), HasSubstr("were copied"));
  ZR_AppSettings().wi_val.clear();
  static_cast<AppSettingsValues&>(ZR_AppSettings()) = before;
  EXPECT_THAT(ContentOf(ZR_GetSharedSettings()),
              AllOf(HasSubstr("\nexport_dpi = 300"), EndsWith("# end\n"), Not(HasSubstr("\nwi_val")),
                    Not(HasSubstr("\nfirst_run")), Not(HasSubstr("\nuser_art_path"))));
}

TEST(Support, EachOutcomeOfTheCheckForUpdatesIsTold) {
  const std::pair<const char*, const char*> cases[] = {
      {"2.25", "dialog \"Update Available\""}, {"3.1", "latest version"}, {"rubbish", "has failed"}};
  for (const auto& [answer, told] : cases) {
    const WebServer server([&](const std::string&) { return WebServer::Answer(answer); });
    ZR_Settings<GeneralSettings>().update_address = server.GetAddress();
    EXPECT_THAT(Script("click bUpd\nanswer not!\ncommand pref"), AllOf(HasSubstr(told), Not(HasSubstr("fault"))));
  }
  ZR_Settings<GeneralSettings>().update_address = "";
}
