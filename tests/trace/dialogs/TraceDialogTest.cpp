// The real dialog, with the mouse.
#include <gmock/gmock.h>

#include <QComboBox>
#include <QLabel>

#include "core/MessageBox.h"
#include "core/platform/Platform.h"
#include "core/platform/RunProgram.h"
#include "document/DocumentHooks.h"
#include "document/undo/UndoManager.h"
#include "document/verbs/Grouping.h"
#include "project/ProjectPageCodec.h"
#include "raster/VyrnObjectImage.h"
#include "raster/codecs/ImageFormats.h"
#include "tests/canvas/MatWindow.h"
#include "tests/trace/Scenes.h"
#include "tests/ui/FilePanel.h"
#include "tests/ui/Modal.h"
#include "trace/dialogs/VyrnAutotrace4Dialog.h"

namespace {

using testing::ElementsAre;

// The logo lies on the mat at 300 dots an inch, from 2, 1, in a group that is selected.
class TraceDialog : public testing::Test {
 protected:
  static void SetUpTestSuite() { ZR_DocumentHooks().codec = ZR_MakePageCodec; }
  void SetUp() override {
    ZR_Platform().messageBox = [this](const CZR_MessageBox& box) {
      messages.push_back(box.text);
      return --continuations >= 0 ? "ok  "_code : "No!!"_code;
    };
    auto image = std::make_unique<CZR_VyrnObjectImage>();
    image->LoadFromFile(SavedAs("logo.png", Logo(), 300));
    image->SetPosition(2, 1);
    Page().GetSelection().Add(*Page().AddObject(std::move(image)));
    ZR_GroupSelection(Page());
    dialog.FindSource();
    dialog.CreateWindow("CZRNS_VyrnAutotraceWindowController");
    dialog.Show(true);
    ZR_RunMainUntil([this] { return !TextOf("sNod"_code).isEmpty(); });
  }
  void TearDown() override { ZR_Platform().messageBox = {}; }

  CZR_VyrnPage& Page() { return *window.GetCurrentPage(); }
  QWidget* Control(Code code) { return dialog.GetNative().FindWidget(code); }
  QString TextOf(Code code) { return static_cast<QLabel*>(Control(code))->text(); }
  void Choose(Code code, int item) { ChooseItem(Control(code), item); }
  void Drag(Point from, Point to) {  // in pixels of the picture
    const std::pair<QEvent::Type, Point> steps[] = {
        {QEvent::MouseButtonPress, from}, {QEvent::MouseMove, to}, {QEvent::MouseButtonRelease, to}};
    for (const auto& [type, pixel] : steps) {
      const auto [x, y] = dialog.GetPreview().ToView(pixel);
      QMouseEvent event(type, {x, y}, {x, y}, type == QEvent::MouseMove ? Qt::NoButton : Qt::LeftButton,
                        type == QEvent::MouseButtonRelease ? Qt::NoButton : Qt::LeftButton, Qt::NoModifier);
      QApplication::sendEvent(Control("uPrv"_code), &event);
    }
  }
  void WalkTo(Point pixel, Point from = {150, 100}) {  // with the arrows, which start in the middle
    const Point way = dialog.GetPreview().ToView(pixel) - dialog.GetPreview().ToView(from);
    for (long i = std::lround(std::abs(way.x) / 8); i > 0; --i)
      Press(Control("uPrv"_code), way.x < 0 ? Qt::Key_Left : Qt::Key_Right);
    for (long i = std::lround(std::abs(way.y) / 8); i > 0; --i)
      Press(Control("uPrv"_code), way.y < 0 ? Qt::Key_Up : Qt::Key_Down);
  }
  QColor ShownAt(Point pixel) {
    const auto [x, y] = dialog.GetPreview().ToView(pixel);
    const QImage shown = Control("uPrv"_code)->grab().toImage();
    return shown.pixelColor(x * shown.devicePixelRatio(), y * shown.devicePixelRatio());
  }
  CZR_VyrnObject& Accept() {
    Click(Control("ok  "_code));
    EXPECT_FALSE(dialog.IsVisible());
    return *Page().GetRoot().GetChildren().back();
  }
  // In inches, from where those pixels of the logo lie.
  static double OffThePicture(const CZR_VyrnObject& object, const CZR_DoubleRect& pixels) {
    const auto x = [](double pixel) { return (2 + pixel / 300) * 96; };
    const auto y = [](double pixel) { return (1 + pixel / 300) * 96; };
    return Misplacement(object.GetBounds(), {x(pixels.left), y(pixels.top), x(pixels.right), y(pixels.bottom)}) / 96;
  }

  MatWindow window;
  TraceDialogMemory memory;
  CZR_VyrnAutotrace4Dialog dialog{window, memory};
  std::vector<CZR_String> messages;
  int continuations = 0;
};

}  // namespace

TEST_F(TraceDialog, CroppedAndResampledPathsLieOnThePicture) {
  EXPECT_EQ(TextOf("sAui"_code) + TextOf("sSiz"_code), "(selection)(300 x 200)");
  Choose("mEdt"_code, 1);
  Drag({0, 0}, {300, 10});       // by a corner, onto the other side
  Drag({300, 200}, {130, 130});  // and across it
  Drag({215, 70}, {400, 70});    // the whole of it stays inside
  Choose("mSmp"_code, 1);
  const CZR_VyrnObject& traced = Accept();
  EXPECT_EQ(traced.GetPathCount(), 1u);
  EXPECT_LT(OffThePicture(traced, {170, 20, 270, 120}), 0.005);
}

// A sheet of motifs is printed and cut one after the other.
TEST_F(TraceDialog, APictureOfWhichAPartIsTakenIsOnlyHidden) {
  const auto listShown = [this] {
    std::vector<bool> shown;
    for (const ObjectPtr& object : Page().GetRoot().GetChildren()) shown.push_back(object->IsVisible());
    return shown;
  };
  Click(Control("cImg"_code));
  Choose("mEdt"_code, 1);
  Drag({0, 0}, {160, 10});
  Accept();
  EXPECT_THAT(listShown(), ElementsAre(false, true));
  window.GetDocument()->GetUndoManager().Undo();
  EXPECT_THAT(listShown(), ElementsAre(true));
}

TEST_F(TraceDialog, TheMaskAddsAndRemovesInk) {
  Choose("mEdt"_code, 2);
  Drag({10, 10}, {290, 10});
  EXPECT_GT(ShownAt({150, 10}).green(), ShownAt({150, 10}).red() + 50);
  Choose("mMsk"_code, 1);
  Enter(Control("eEsz"_code), "50");
  Drag({0, 160}, {300, 160});
  EXPECT_LT(OffThePicture(Accept(), {5, 5, 295, 120}), 0.005);
}

TEST_F(TraceDialog, NodesComeAndGoWithoutATrace) {
  const auto shown = [this] { return Control("uPrv"_code)->grab().toImage(); };
  const QImage plain = shown();
  Click(Control("cNod"_code));
  EXPECT_NE(shown(), plain);
  Click(Control("cNod"_code));
  EXPECT_EQ(shown(), plain);
}

TEST_F(TraceDialog, OutlinesStayUntilTheyAreTracedAnew) {
  const auto countRed = [this] {
    const QImage shown = Control("uPrv"_code)->grab().toImage();
    int red = 0;
    for (int y = 0; y < shown.height(); ++y)
      for (int x = 0; x < shown.width(); ++x) red += shown.pixelColor(x, y) == QColor(Qt::red);
    return red;
  };
  const int before = countRed();
  const QString nodes = TextOf("sNod"_code);
  Enter(Control("eAub"_code), "10");
  EXPECT_GT(countRed(), before / 2);
  ZR_RunMainUntil([&] { return TextOf("sNod"_code) != nodes; });
  EXPECT_LT(countRed(), before);
  EXPECT_FALSE(Control("sAup"_code)->isVisible());
}

TEST_F(TraceDialog, AColorIsPicked) {
  Choose("mMod"_code, int(TraceMode::SingleColor));
  Click(Control("bCol"_code));
  EXPECT_TRUE(Control("sChc"_code)->isVisible());
  Drag({250, 160}, {250, 160});
  EXPECT_FALSE(Control("sChc"_code)->isVisible());
  const CZR_VyrnObject& traced = Accept();
  EXPECT_EQ(traced.GetFillColor().value.GetPacked(), kYellow);
  EXPECT_LT(OffThePicture(traced, {220, 130, 280, 190}), 0.005);
}

TEST_F(TraceDialog, KeysPickPaintAndCrop) {
  const auto walkAndPress = [this](Point to, Point from = {150, 100}) {
    WalkTo(to, from);
    Press(Control("uPrv"_code), Qt::Key_Space);
  };
  Choose("mMod"_code, int(TraceMode::SingleColor));
  Press(Control("bCol"_code), Qt::Key_Space);
  Press(Control("uPrv"_code), Qt::Key_Escape);
  ASSERT_TRUE(dialog.IsVisible());
  Press(Control("bCol"_code), Qt::Key_Space);
  walkAndPress({250, 160});
  Choose("mEdt"_code, 2);
  walkAndPress({250, 160});
  walkAndPress({250, 50}, {250, 160});
  WalkTo({10, 50}, {250, 50});  // paints no longer
  Choose("mEdt"_code, 1);
  walkAndPress({400, 100});  // stops at the edge, on the handle
  walkAndPress({260, 100}, {300, 100});
  const CZR_VyrnObject& traced = Accept();
  EXPECT_EQ(traced.GetFillColor().value.GetPacked(), kYellow);
  EXPECT_LT(OffThePicture(traced, {220, 45, 260, 190}), 0.02);
}

TEST_F(TraceDialog, ThePaletteSwitchesAColorOff) {
  Choose("mMod"_code, int(TraceMode::ColorLayers));
  QApplication::processEvents();
  ClickAt(Control("uPlv"_code), {40, 10});
  ClickAt(Control("uPlv"_code), {200, 10});  // beyond the last
  EXPECT_EQ(Accept().GetChildren().size(), 4u);
}

TEST_F(TraceDialog, ContinuedTracesAreOneGroupAndOneUndoStep) {
  Click(Control("cCon"_code));
  continuations = 2;
  for (const char* level : {"10", "100"}) {
    Enter(Control("eAub"_code), level);
    Click(Control("ok  "_code));
    AnswerFilePanel(CZR_Path().SetInTemporaryFolder(level).GetPath().c_str());
    Click(Control("bAus"_code));
  }
  EXPECT_FALSE(Control("bAui"_code)->isEnabled());
  const CZR_VyrnObject& group = Accept();
  EXPECT_EQ(group.GetChildren().size(), 3u);
  EXPECT_LT(OffThePicture(*group.GetChild(0), {20, 20, 120, 120}), 0.005) << "saving has moved nothing";
  window.document.GetUndoManager().Undo();
  EXPECT_EQ(Page().GetRoot().GetChildren().size(), 1u);
}

TEST_F(TraceDialog, CancelChangesNothing) {
  Click(Control("cCon"_code));
  continuations = 1;
  const auto stamp = Page().GetRoot().GetChangeStamp();
  Click(Control("ok  "_code));
  Click(Control("not!"_code));
  EXPECT_EQ(Page().GetRoot().GetChangeStamp(), stamp);
}

TEST_F(TraceDialog, WhatCannotBeDoneIsToldAndTheDialogStays) {
  const CZR_Path text = CZR_Path().SetInTemporaryFolder("text.png");
  text.WriteWholeFile("no picture");
  AnswerFilePanel(text.GetPath().c_str());
  Click(Control("bAui"_code));
  Enter(Control("eAud"_code), "101");
  Enter(Control("eAud"_code), "98");
  Choose("mMod"_code, int(TraceMode::ColorLayers));
  Enter(Control("eAub"_code), "1");
  Click(Control("ok  "_code));
  Choose("mMod"_code, int(TraceMode::Monochrome));
  Choose("mEdt"_code, 1);
  Drag({150, 200}, {150, 0});
  Click(Control("ok  "_code));
  const auto said = [](unsigned long number) { return CZR_String(TextId{number}); };
  EXPECT_THAT(messages, ElementsAre(said(3023), said(3018), said(3030), said(3020)));
  EXPECT_TRUE(dialog.IsVisible());
  EXPECT_EQ(TextOf("sAui"_code), "(selection)");
  EXPECT_EQ(Page().GetRoot().GetChildren().size(), 1u);
}

TEST_F(TraceDialog, AnotherProgramDrawsTheSavedFileLikeThePicture) {
  Choose("mMod"_code, int(TraceMode::ColorLayers));
  const CZR_String svg = CZR_Path().SetInTemporaryFolder("layers.svg").GetPath(), png = svg + ".png";
  AnswerFilePanel(svg.c_str());
  Click(Control("bAus"_code));
  ASSERT_EQ(ZR_RunProgram({"rsvg-convert", "-w260", "-bwhite", "-o", png, svg}, std::chrono::seconds(60))->status, 0);
  const CZR_Image drawn = *ZR_LoadImage(CZR_Path(png)), logo = Logo();
  ASSERT_NEAR(drawn.GetHeight(), 170, 3);
  long same = 0;
  for (long y = 0; y < 165; ++y)
    for (long x = 0; x < 260; ++x) {
      const ZR_RGBA a(*drawn.GetPixel(x, y)), b(*logo.GetPixel(x + 20, y + 20));
      same += std::hypot(a.red - b.red, a.green - b.green, a.blue - b.blue) < 60;
    }
  EXPECT_GT(same, 260 * 165 * 0.93);
  EXPECT_TRUE(dialog.IsVisible());
}
