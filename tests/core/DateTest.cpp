#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>

#include "core/log/LogFile.h"
#include "core/time/Date.h"

TEST(Date, AddsOnTheCalendar) {
  setenv("TZ", "Europe/Berlin", 1);
  CZR_Date date{2024, 3, 30, 12, 0, 0};
  date.AddDays(1);  // summer time begins
  EXPECT_EQ(date, (CZR_Date{2024, 3, 31, 12, 0, 0}));
  CZR_Date same;
  EXPECT_TRUE(same.FromTimeT(date.ToTimeT()));
  EXPECT_EQ(same, date);

  date = {2023, 1, 31};
  date.AddMonths(1);
  EXPECT_EQ(date, (CZR_Date{2023, 2, 28}));
  date.AddMonths(-26);
  EXPECT_EQ(date, (CZR_Date{2020, 12, 28}));
  date = {2024, 2, 29};
  date.AddYears(1);
  EXPECT_EQ(date, (CZR_Date{2025, 2, 28}));
  date.AddDays(-60);
  EXPECT_EQ(date, (CZR_Date{2024, 12, 30}));
  EXPECT_LT(date, (CZR_Date{2025, 1, 1}));
}

TEST(Date, HasEnglishNames) {
  const CZR_Date date{2024, 3, 5};
  EXPECT_EQ(date.GetWeekdayName(), "Tuesday");
  EXPECT_EQ(date.GetMonthShortName(), "Mar");
  EXPECT_EQ((CZR_Date{2024, 0}).GetMonthName(), "");
}

TEST(Date, TakesWhatATextHas) {
  CZR_Date date;
  EXPECT_TRUE(date.Parse("2024-03-05 \t14:07:09"));
  EXPECT_EQ(date, (CZR_Date{2024, 3, 5, 14, 7, 9}));
  EXPECT_FALSE(date.Parse("2025-04-06"));
  EXPECT_EQ(date, (CZR_Date{2025, 4, 6, 14, 7, 9}));
  EXPECT_FALSE(date.Parse("2024-5-6"));
  EXPECT_EQ(date, (CZR_Date{2024, 5, 6, 14, 7, 9}));
  const std::string_view whole = "2024-03-05 14:07:09";
  for (std::size_t i = 0; i < whole.size(); ++i) EXPECT_FALSE(date.Parse(whole.substr(0, i)));
}

class LogFile : public testing::Test {
 protected:
  static std::string Text(const CZR_Path& path) {
    const std::optional<Bytes> bytes = path.ReadWholeFile();
    return bytes ? std::string(ZR_AsText(*bytes)) : "none";
  }
  void SetUp() override {
    folder.EmptyFolder(true);
    folder.CreateFolder();
    path.SetInFolder("device.log", folder);
  }
  void TearDown() override { folder.DeleteFile(); }

  CZR_Path folder{testing::TempDir() + "zandrel-log-test"}, path{};
  CZR_LogFile log{};
};

TEST_F(LogFile, HoldsTheLatestRun) {
  path.WriteWholeFile("old");
  log.SetPath(path);
  log.PrintLine("a");
  log.PrintLine("%s", CZR_String("100%"));
  EXPECT_EQ(Text(path), "old");
  log.Printf("c%d", 1);
  log.Write("d");
  log.PrintLine("e");
  EXPECT_EQ(Text(path), "a\n100%\nc1\nde\n");
}

TEST_F(LogFile, KeepsAFailedRun) {
  log.SetPath(path);
  log.Printf("before");
  log.RequestKeep();
  log.Printf("after");
  log.RequestKeep();
  log.Printf("later");
  const CZR_PathList files = folder.GetChildPaths();
  ASSERT_EQ(files.size(), 1u);
  EXPECT_THAT(files[0].GetFilename(), testing::MatchesRegex("device_[0-9]+(-[0-9]+)+\\.log"));
  EXPECT_EQ(Text(files[0]), "before\nafter\nlater\n");
}

TEST_F(LogFile, NeedsItsFile) {
  EXPECT_TRUE(log.SetPathNow(path, false));
  log.Printf("lost");
  EXPECT_FALSE(path.FileExists());
  EXPECT_FALSE(log.SetPathNow(CZR_Path("/nowhere/a.log"), true));
}
