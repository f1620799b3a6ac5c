// On a laptop of 1280 x 720 with a bar at its edge, and letters of 14 points, every window is whole: what is too high
// scrolls. The build runs this with such a screen (small-screen.json).
#include <gmock/gmock.h>

#include <QApplication>
#include <QScreen>

#include "cutting/models/VyrnCutterList.h"
#include "tests/every/Expectations.h"
#include "tests/every/Program.h"

TEST(SmallScreen, ShowsEveryWindowWhole) {
  ASSERT_EQ(QGuiApplication::primaryScreen()->availableSize(), QSize(1280, 688));
  QFont large = QApplication::font();
  large.setPointSize(14);
  QApplication::setFont(large);
  Program& program = Program::Get();
  const auto run = [&](const std::string& steps) {
    const std::string said = program.Run(steps);
    EXPECT_THAT(said, testing::Not(testing::HasSubstr("than the screen"))) << steps;
  };
  for (const Command* const command : ZR_CommandsToTry()) {
    if (LeavesTheDocument(*command)) continue;
    program.OpenSample({"box", "ring"});
    if (program.IsEnabled(*command)) run("command " + std::to_string(command->code));
  }
  program.OpenSample({});
  std::set<const CutterBrand*> tried;
  for (CZR_VyrnCutter* const cutter : ZR_CutterCatalogue().GetCutters()) {
    if (!tried.insert(&cutter->GetBrand()).second) continue;
    ZR_UserCutters().Clear();
    ZR_UserCutters().AddUnique(*cutter);
    ZR_UserCutters().SetCurrent(cutter);
    run("command mCut\ncommand mCtS");
  }
  ZR_UserCutters().Clear();
}
