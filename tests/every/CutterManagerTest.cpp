// The user's list of cutters, kept in its window.
#include <gmock/gmock.h>

#include <QTest>

#include "cutting/dialogs/setup/CutterChoosers.h"
#include "cutting/dialogs/setup/VyrnCutterManagerDialog.h"
#include "cutting/models/VyrnCutterList.h"
#include "document/VyrnDocument.h"
#include "tests/driver/Widgets.h"
#include "tests/every/Program.h"
#include "tests/ui/Modal.h"

namespace {

class CutterManager : public testing::Test {
 protected:
  CutterManager() { Clear(); }
  ~CutterManager() override { Clear(); }

  static void Clear() {
    ZR_UserCutters().Clear();
    Program::Get().OpenSample({});
  }
  static std::string Do(const std::string& steps, const std::string& command = "mMgC") {
    const std::string told = Program::Get().Run(steps + "\nanswer ok\ncommand " + command);
    EXPECT_THAT(told, testing::Not(testing::HasSubstr("failed")));
    return told;
  }
};

}  // namespace

TEST_F(CutterManager, OpensBeforeTheFirstCutAndKeepsOneModelOfEachCompany) {
  const std::string add = "set mCmp \"Plotter Generic\"\nset mMod \"DMPL\"\nclick bAdd\n";
  EXPECT_THAT(Do("set mCmp KOV", "mCut"), testing::HasSubstr("the model of your cutter first"));
  EXPECT_THAT(Do("set mCmp Brother\nclick bAdd\nset mCmp \"Plotter Generic\"\nset mMod 1\nclick bAdd\n" + add, "mCut"),
              testing::HasSubstr("dialog \"Cut\""));
  const UserCutters& cutters = ZR_UserCutters();
  ASSERT_EQ(cutters.GetCutters().size(), 2);
  ASSERT_EQ(cutters.GetCurrent(), cutters.GetAt(1));
  EXPECT_EQ(cutters.GetCurrent()->GetModelName(), "DMPL");

  Do("set lvCt 1\nclick bRem");
  EXPECT_EQ(cutters.GetCutters().size(), 1);
  EXPECT_EQ(cutters.GetCurrent(), nullptr) << "the next cut would go to another machine";
  Do(add + "click bRma\nanswer ok\nanswer No!!");
  EXPECT_EQ(cutters.GetCutters().size(), 2);
  InNextDialog(
      [](QWidget* window) {
        ZR_SetControl(FindShown(window, "lvCt"_code), "0");
        FindShown(window, "bRem"_code)->setFocus();
        ZR_ClickControl(FindShown(window, "bRem"_code));
        EXPECT_EQ(window->focusWidget(), FindShown(window, "ok  "_code)) << "Return would remove the others";
      },
      "ok  "_code);
  CZR_VyrnCutterManagerDialog().Run();
  EXPECT_EQ(cutters.GetCutters().size(), 1);
  Do("click bRma\nanswer ok\nanswer ok");
  EXPECT_TRUE(cutters.GetCutters().empty());
}

TEST_F(CutterManager, ReturnAddsWhatIsChosenAndSoDoesCloseForTheFirst) {
  const UserCutters& cutters = ZR_UserCutters();
  Do("set mCmp \"Plotter Generic\"");
  EXPECT_TRUE(cutters.GetCutters().empty()) << "which of its models?";
  Do("set mCmp \"Plotter Generic\"\nset mMod 1");
  ASSERT_EQ(cutters.GetCutters().size(), 1);
  Do("set mCmp Brother");
  EXPECT_EQ(cutters.GetCutters().size(), 1) << "who has one may only have looked";
  InNextDialog(
      [&](QWidget* window) {
        ZR_SetControl(FindShown(window, "mCmp"_code), "AM.CO.ZA");
        QTest::keyClick(FindShown(window, "mCmp"_code), Qt::Key_Return);
        EXPECT_TRUE(window->isVisible() && cutters.GetCutters().size() == 1) << "no model is chosen";
        ZR_SetControl(FindShown(window, "mMod"_code), "AM-Generic HPGL");
        QTest::keyClick(FindShown(window, "mMod"_code), Qt::Key_Return);
        EXPECT_TRUE(window->isVisible());
      },
      "ok  "_code);
  CZR_VyrnCutterManagerDialog().Run();
  ASSERT_EQ(cutters.GetCutters().size(), 2);
  EXPECT_EQ(cutters.GetCurrent()->GetModelName(), "AM-Generic HPGL");
}

TEST_F(CutterManager, HasLighterWindowsThatAddOrChooseOneCutter) {
  for (const char* company : {"Plotter Generic", "Focusbinding"}) {
    InNextDialog(
        [=](QWidget* window) {
          ZR_SetControl(FindShown(window, "mCmp"_code), company);
          ZR_SetControl(FindShown(window, "mMod"_code), "1");
        },
        "ok  "_code);
    CZR_VyrnCutterChooseDialog().Run();
    EXPECT_EQ(ZR_UserCutters().GetCurrent()->GetCompanyName(), company);
  }
  InNextDialog([](QWidget* window) { ZR_SetControl(FindShown(window, "mMac"_code), "Plotter Generic HPGL"); },
               "ok  "_code);
  CZR_VyrnChooseCutterDialog(Program::Get().GetWindow()).Run();
  EXPECT_EQ(ZR_UserCutters().GetCurrent(), ZR_UserCutters().GetAt(1));
}

TEST_F(CutterManager, ListsModelsByNamesThatSayTheirCompanyOnce) {
  const std::pair<const char*, const char*> names[] = {{"silhouette_cameo3", "Silhouette CAMEO 3"},
                                                       {"plottergeneric", "Plotter Generic HPGL"},
                                                       {"summa", "Summa HPGL"},
                                                       {"skycut", "SkyCut C"}};
  for (const auto& [brand, name] : names) {
    CZR_VyrnCutter& cutter = *ZR_CutterCatalogue().FindByShortName(brand);
    cutter.SetModelIndex(0);
    EXPECT_EQ(ZR_GetFullName(cutter), name);
  }
}
