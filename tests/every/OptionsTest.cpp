// The window of the options, from the menu.
#include <gmock/gmock.h>

#include <QApplication>
#include <QScreen>
#include <QWidget>

#include "core/settings/VyrnAppSettings.h"
#include "core/threads/MainQueue.h"
#include "document/VyrnDocument.h"
#include "tests/every/Program.h"

namespace {

class Options : public testing::Test {
 protected:
  Options() { Program::Get().OpenSample({}); }
  ~Options() override { Choose("click bDef\nanswer ok\nanswer ok"); }

  static void Choose(const std::string& steps) {
    EXPECT_THAT(Program::Get().Run(steps + "\ncommand pref"), testing::Not(testing::HasSubstr("failed")));
  }

  CZR_VyrnAppSettings& settings = ZR_AppSettings();
};

}  // namespace

TEST_F(Options, AreStoredInInchesAndActAtOnce) {
  Program::Get().GetWindow().GetDocument()->displayUnit = long(Unit::Millimetre);
  settings.shadow_layer_size = 0.4;
  Choose("set mDpi 2\nclick cEmI\nset tbPf 1\nclick cFpr\nclick cKpr\nset eShz 2.54\nset eSmp 25\nanswer ok");
  EXPECT_EQ(settings.GetSvgDpi(), 96);
  EXPECT_FALSE(settings.embed_image_vyrp);
  EXPECT_TRUE(settings.keep_proportions_free_transform);
  EXPECT_EQ(settings.auto_simplify_thresh, 25);
  EXPECT_EQ(settings.nudge_increment, 0.01) << "it was not touched";
  EXPECT_DOUBLE_EQ(ZR_ObjectDefaults().shadowSize, 0.1);
  EXPECT_EQ(settings.shadow_layer_size, 0) << "the next shadow layer begins with the new default";
  EXPECT_FALSE(ZR_ObjectDefaults().keepAspectRatio);
  CZR_VyrnAppSettings nextStart(CZR_Path().SetInPreferences("zandrel/settings"));
  nextStart.Load();
  EXPECT_EQ(nextStart.auto_simplify_thresh, 25) << "also if the program is killed";
  Choose("set tbPf 1\nset eSmp \"\"\nanswer ok");
  EXPECT_EQ(settings.auto_simplify_thresh, 0);
}

TEST_F(Options, AChosenFolderIsKeptByOkAlone) {
  for (const std::string answer : {"not!", "ok"}) {
    Choose("click bLib\nanswer " + answer + "\nset file /usr/share\nanswer ok");
    EXPECT_EQ(settings.user_library_path, answer == "ok" ? "/usr/share" : "");
  }
}

TEST_F(Options, DefaultsAreOnlyShownUntilOk) {
  const long others = std::exchange(settings.export_dpi, 300);
  Choose("click cMsz\nanswer ok");
  for (const char* steps : {"click bDef\nanswer ok\nanswer not!", "click bDef\nanswer No!!\nanswer ok"}) {
    Choose(steps);
    EXPECT_FALSE(settings.remember_last_mat_size) << steps;
  }
  Choose("click bDef\nanswer ok\nanswer ok");
  EXPECT_TRUE(settings.remember_last_mat_size);
  EXPECT_EQ(std::exchange(settings.export_dpi, others), 300) << "the window does not have it";
}

TEST_F(Options, TheWindowIsPlacedWithItsTabsSoThatItsButtonsAreOnTheScreen) {
  QRect frame, screen;
  ZR_PostToMain([&] {
    QWidget& dialog = *QApplication::activeModalWidget();
    QApplication::sendPostedEvents(nullptr, QEvent::LayoutRequest);
    frame = dialog.geometry();
    screen = dialog.screen()->geometry();
  });
  Program::Get().GetWindow().OnCommand("pref"_code);
  EXPECT_GT(frame.height(), 300);
  EXPECT_LE(frame.bottom(), screen.bottom());
}
