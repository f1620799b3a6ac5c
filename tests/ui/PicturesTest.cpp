// Pictures and scrolled drawings in a real dialog.
#include <gtest/gtest.h>

#include <QFile>
#include <QTemporaryDir>
#include <QWheelEvent>

#include "core/platform/Platform.h"
#include "draw/DrawContext.h"
#include "tests/ui/Input.h"
#include "ui/Dialog.h"
#include "ui/controls/ControlImage.h"
#include "ui/controls/ControlScrollView.h"
#include "ui/controls/ControlStaticText.h"

namespace {

class Content : public CZR_ControlScrollViewContent {
 public:
  void Paint(CZR_DrawContext& context, const CZR_Rect& dirty) override {
    context.FillAll(0xFFFFFF);
    context.FillRect(CZR_Rect{0, 500, 1000, 510}, 0x0000FF);
    painted = dirty;
  }
  void OnMouseDown(const MouseEvent& event) override { clicked = event.at; }
  CZR_Rect painted{};
  Point clicked{};
};

class Pictures : public CZR_Dialog {
 public:
  Pictures() {
    CreateWindow(ZR_FIXTURES "/Pictures");
    Show(true);
  }
  void InitControls() override {
    AttachControls({{"xBox"_code, &box}, {"iImg"_code, &image}, {"sScr"_code, &scroll}, {"sCon"_code, &content}});
  }
  QWidget* Find(Code code) { return m_impl.FindWidget(code); }
  QColor ColorAt(Code code, int x, int y) { return Find(code)->grab().toImage().pixelColor(x, y); }

  CZR_ControlGroupBox box;
  CZR_ControlImage image;
  CZR_ControlScrollView scroll;
  Content content;
};

}  // namespace

TEST(Pictures, AreCenteredInTheirView) {
  Pictures dialog;
  const CZR_ControlImage& view = dialog.image;
  EXPECT_EQ(view.ComputeImageRect(200, 100, ImageFit::ShrinkOnly), (CZR_Rect{0, 25, 100, 75}));
  EXPECT_EQ(view.ComputeImageRect(50, 20, ImageFit::ShrinkOnly), (CZR_Rect{25, 40, 75, 60}));
  EXPECT_EQ(view.ComputeImageRect(50, 20, ImageFit::Fit), (CZR_Rect{0, 30, 100, 70}));
  EXPECT_EQ(view.ComputeImageRect(40, 200, ImageFit::Fit), (CZR_Rect{40, 0, 60, 100}));

  CZR_Image red(10, 5, 24);
  red.FillPacked(0x0000FF);
  dialog.image.SetBackgroundColor(CZR_Color(0xFF0000u));
  dialog.image.SetImage(red, ImageFit::Fit);
  EXPECT_EQ(dialog.ColorAt("iImg"_code, 0, 25), QColor(Qt::red));
  EXPECT_EQ(dialog.ColorAt("iImg"_code, 50, 24), QColor(Qt::blue));
  dialog.image.SetSolidColor(CZR_Color(0x00FF00u));
  EXPECT_EQ(dialog.ColorAt("iImg"_code, 50, 50), QColor(Qt::green));
  int clicks = 0;
  dialog.image.m_OnClick.Add([&](CZR_ControlImage&) { ++clicks; });
  Click(dialog.Find("iImg"_code));
  EXPECT_EQ(clicks, 1);
}

TEST(Pictures, IconsAreRenderedFromDrawings) {
  const QTemporaryDir folder;
  QFile file(folder.filePath("dot.svg"));
  ASSERT_TRUE(file.open(QIODevice::WriteOnly));
  file.write("<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 4 4'><rect width='2' height='4' fill='red'/></svg>");
  file.close();
  const Bytes pixels = ZR_Platform().renderPicture(CZR_Path(file.fileName().toStdString()), 8, 8);
  ASSERT_EQ(pixels.size(), 8u * 8 * 4);
  EXPECT_EQ(pixels[3 * 4], 255);
  EXPECT_EQ(pixels[4 * 4 + 3], 0);
  EXPECT_TRUE(ZR_Platform().renderPicture(CZR_Path("/nothing.svg"), 8, 8).empty());
}

TEST(ScrollView, ScrollsAsFarAsThereIsSomething) {
  Pictures dialog;
  Content& content = dialog.content;
  EXPECT_EQ(content.GetVisibleRect(), (CZR_Rect{0, 0, 200, 150}));
  content.SetContentSize(150, 1000);
  content.ScrollTo(50, 480);
  const CZR_Rect visible = content.GetVisibleRect();
  EXPECT_EQ(visible.top, 480);
  EXPECT_EQ(visible.left, 0);
  EXPECT_EQ(visible.Height(), 150);
  EXPECT_EQ(dialog.ColorAt("sScr"_code, 50, 25), QColor(Qt::red));
  EXPECT_EQ(dialog.ColorAt("sScr"_code, 50, 15), QColor(Qt::white));
  EXPECT_LE(content.painted.Height(), 150);

  QWidget* const widget = dialog.Find("sCon"_code);
  ClickAt(widget, {20, 505});
  EXPECT_EQ(content.clicked, (Point{20, 505}));
  QWheelEvent wheel({20, 505}, widget->mapToGlobal(QPointF(20, 505)), {}, {0, -120}, Qt::NoButton, Qt::NoModifier,
                    Qt::NoScrollPhase, false);
  QApplication::sendEvent(widget, &wheel);
  EXPECT_EQ(content.GetVisibleRect().top, 540);
  EXPECT_TRUE(wheel.isAccepted());
  QApplication::sendEvent(dialog.Find("iImg"_code), &wheel);
  EXPECT_FALSE(wheel.isAccepted());  // what is around a picture may scroll
  widget->setFocus();
  EXPECT_EQ(widget->window()->focusWidget(), widget);
  Press(widget, Qt::Key_Tab);
  EXPECT_NE(widget->window()->focusWidget(), widget);
  content.ScrollTo(0, 5000);
  EXPECT_EQ(content.GetVisibleRect().bottom, 1000);
  content.SetContentSize(10, 10);
  EXPECT_EQ(content.GetVisibleRect(), (CZR_Rect{0, 0, 200, 150}));
}
