#include "core/settings/PrefsManager.h"
#include "cutting/models/VyrnCutterList.h"

#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>

namespace {
constexpr ModelTraits kTraits;
constexpr CutterModel kModels[] = {{"One", &kTraits}, {"Two", &kTraits}};
constexpr CutterBrand kBrands[] = {{"b", "b", 1, 10, kModels, {MatLook::Plain}},
                                   {"A", "a", 1, 11, kModels, {MatLook::Plain}},
                                   {"a", "a2", 2, 12, kModels, {MatLook::Plain}}};

struct Lists {
  CZR_VyrnCutter b{kBrands[0]}, upper{kBrands[1]}, lower{kBrands[2]};
  CZR_VyrnCutterList catalogue{};
  UserCutters user{catalogue};
  CZR_Path file{(std::filesystem::temp_directory_path() / ("zandrel-cutters-" + std::to_string(getpid()))).native()};
  Lists() {
    for (CZR_VyrnCutter* cutter : {&b, &upper, &lower}) catalogue.AddUnique(*cutter);
  }
  ~Lists() { file.DeleteFile(); }
};
}  // namespace

TEST(CutterList, KeepsNamesInOrderAndACurrentOne) {
  Lists lists;
  EXPECT_THAT(lists.catalogue.GetCutters(), testing::ElementsAre(&lists.upper, &lists.lower, &lists.b));
  EXPECT_FALSE(lists.catalogue.AddUnique(lists.b));
  EXPECT_TRUE(lists.catalogue.SetCurrent(&lists.b));
  EXPECT_FALSE(lists.user.SetCurrent(&lists.b));
  EXPECT_EQ(lists.catalogue.FindById(1, 10), &lists.b);
  EXPECT_EQ(lists.catalogue.FindById(1), &lists.upper);
  EXPECT_TRUE(lists.catalogue.RemoveCutter(lists.lower));
  EXPECT_EQ(lists.catalogue.GetCurrent(), &lists.upper);  // the first that stays, whichever it was
}

TEST(CutterList, InstallersChoiceIsTakenOnce) {
  Lists lists;
  EXPECT_FALSE(lists.user.ReadInitCutterXml(lists.file));
  const struct {
    const char* text;
    bool isRead;
    std::size_t cutters;
  } cases[] = {{"no XML", false, 0},
               {"<r><other><cutter company='b'/></other></r>", true, 0},
               {"<r><cutters><cutter company='B' model='Two'/><cutter company='c'/><cutter/></cutters>"
                "<cutters><cutter company='a'/></cutters></r>",
                true, 1}};
  for (const auto& one : cases) {
    ASSERT_TRUE(lists.file.WriteWholeFile(one.text));
    EXPECT_EQ(lists.user.ReadInitCutterXml(lists.file), one.isRead) << one.text;
    EXPECT_EQ(lists.user.GetCutters().size(), one.cutters) << one.text;
    EXPECT_FALSE(lists.file.FileExists());
  }
  EXPECT_EQ(lists.user.GetCurrent(), &lists.b);
}

TEST(CutterList, ComesBackFromTheSettings) {
  Lists lists;
  lists.user.CopyBundleCutters();
  lists.user.SetCurrent(&lists.b);
  EXPECT_TRUE(lists.b.SelectModelByName("Two"));
  CZR_PrefsManager prefs(lists.file);
  lists.user.Save(prefs);
  lists.user.RemoveCutter(lists.upper);
  lists.user.SetCurrent(&lists.b);
  lists.user.Save(prefs);
  EXPECT_FALSE(prefs.HasKey("cutter2_company"));
  prefs.Set("total_cutters", 1000000000L);
  prefs.Set("cutter2_company", "unknown");
  lists.user.Clear();
  lists.b.SelectModelByName("One");
  lists.user.Load(prefs);
  EXPECT_THAT(lists.user.GetCutters(), testing::SizeIs(2));
  EXPECT_EQ(lists.user.GetCurrent(), &lists.b);
  EXPECT_EQ(lists.b.GetModelName(), "Two");
}
