// Tracing in the running program.
#include <gtest/gtest.h>

#include <QClipboard>
#include <QGuiApplication>
#include <QImage>

#include "app/VyrnWorkspaceDialog.h"
#include "document/VyrnPage.h"
#include "raster/VyrnObjectImage.h"
#include "tests/every/Program.h"
#include "tests/trace/Scenes.h"

namespace {

class Tracing : public testing::Test {
 protected:
  Tracing() { program.Run("command new"); }
  CZR_VyrnPage& Page() { return *program.GetWindow().GetCurrentPage(); }
  CZR_VyrnObject& Newest() { return *Page().GetRoot().GetChildren().back(); }

  Program& program = Program::Get();
  const std::string logo = SavedAs("logo.png", Logo(kClear), 192).GetPath();
};

}  // namespace

TEST_F(Tracing, ADroppedPngHasItsContourAlsoAfterReopening) {
  for (const std::string& script : {"open " + logo, std::string("save ~/cut.vyrp5\ncommand clos\nopen ~/cut.vyrp5")}) {
    ASSERT_EQ(program.Run(script), "");
    const CZR_VyrnObject &picture = *Newest().GetChild(0), &contour = *Newest().GetChild(1);
    EXPECT_EQ(picture.GetName().value + contour.GetName().value, "PrintCut");
    EXPECT_TRUE(contour.CanBeCut());
    const double x = picture.GetBounds().left, y = picture.GetBounds().top;
    EXPECT_LT(Misplacement(contour.GetBounds(), {x + 10, y + 10, x + 140, y + 95}), 0.5);
    const CZR_VyrnPath& hole = *contour.GetPathList().GetPath(3);
    EXPECT_LT(Misplacement(hole.GetCurveBounds(), {x + 25, y + 25, x + 45, y + 45}), 0.5);
  }
}

TEST_F(Tracing, TheDialogTakesThePictureOfADroppedPng) {
  program.Run("open " + logo + "\ncommand sall\nanswer ok\ncommand mTbm");
  EXPECT_EQ(program.GetWindow().GetCurrentPage()->GetRoot().GetChildren().size(), 2u);
}

TEST_F(Tracing, ImportImageAndPasteLeaveAPngPlain) {
  QGuiApplication::clipboard()->setImage(QImage(logo.c_str()));
  program.Run("set file " + logo + "\nanswer ok\ncommand mImg\ncommand past");
  ASSERT_EQ(Page().GetRoot().GetChildren().size(), 2u);
  for (const ObjectPtr& object : Page().GetRoot().GetChildren()) EXPECT_TRUE(ZR_AsImage(*object));
  QGuiApplication::clipboard()->clear();
}

TEST_F(Tracing, AFileAndTheBackgroundAreTraced) {
  program.Run("trace " + logo);
  EXPECT_LT(Misplacement(Newest().GetBounds(), {10, 10, 135, 90}), 0.5);

  auto background = std::make_unique<CZR_VyrnObjectImage>();
  background->LoadFromFile(CZR_Path(logo));
  background->SetPosition(1, 0);
  Page().SetScanBackground(std::move(background));
  program.Run("click bBkg\nclick cImg\nanswer ok\ncommand mTbm");
  EXPECT_LT(Misplacement(Newest().GetChild(0)->GetBounds(), {96, 0, 246, 100}), 0.01);
  EXPECT_LT(Misplacement(Newest().GetChild(1)->GetBounds(), {106, 10, 231, 90}), 0.5);
}

TEST_F(Tracing, ALargePhotographIsTracedWhereItWouldFitOnTheMat) {
  const std::string photo = SavedAs("photo.png", Logo(kClear), 5).GetPath();  // 30 in wide
  program.Run("set file " + photo + "\nanswer ok\nset cImg 0\nanswer ok\ncommand mTbm");
  ASSERT_FALSE(Page().GetRoot().GetChildren().empty());
  const double scale = (12 - 2 * 0.0625) / 30 * 96 / 5;
  EXPECT_LT(Misplacement(Newest().GetBounds(), {10 * scale, 10 * scale, 135 * scale, 90 * scale}), 0.5 * scale);
}
