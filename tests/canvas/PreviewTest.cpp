#include <QImage>
#include <QWidget>

#include "canvas/preview/VyrnControlObjectPreview.h"
#include "document/cut/VyrnTilingData.h"
#include "document/objects/VyrnObjectGroup.h"
#include "draw/DrawContext.h"
#include "draw/Image.h"
#include "tests/document/objects/Objects.h"
#include "ui/Dialog.h"

namespace {

TEST(PreviewPainter, FitsWhatIsSeenIntoTheMiddle) {
  CZR_VyrnObjectGroup group;
  group.AddChild(Box(3, 5, 5, 6))->SetFillColor(CZR_Color(StandardColor::Red));
  group.AddChild(Box(20, 20, 21, 21))->SetVisible(false);
  CZR_VyrnObjectPreviewPainter painter;
  EXPECT_EQ(painter.GetContentBounds(), (CZR_DoubleRect{0, 0, 96, 96}));
  painter.AddObject(group);
  CZR_DrawContext context;
  context.CreateSurface(200, 200, SurfaceKind::Rgb);
  painter.Draw(context, context.GetRect(), DrawFlags::Fill);
  const CZR_Image picture = context.CreateImage();
  for (const auto& [y, red] : {std::pair{49, 0u}, {50, 255u}, {149, 255u}, {150, 0u}})
    EXPECT_EQ(*picture.GetPixel(199, y) & 0xFFFFFF, red) << y;
  const Point corner = painter.GetFit(context.GetRect()).PixelToInches({200, 150});
  EXPECT_NEAR(corner.x, 5, 1e-9);
  EXPECT_NEAR(corner.y, 6, 1e-9);
}

TEST(PreviewPainter, TilesShowTheirOverlapOnInnerEdgesOnly) {
  const CZR_VyrnTilingData tiling{.columns = {.overlaps = true, .overlap = 0.5},
                                  .tiles = {{{0, 0, 100, 100}}, {{100, 0, 200, 100}}}};
  CZR_DrawContext context;
  context.CreateSurface(320, 100, SurfaceKind::Rgb);
  ZR_DrawTiles(context, {1, {60.5, 0}}, tiling);
  const CZR_Image picture = context.CreateImage();
  std::vector<long> blue;
  for (long x = 0; x < 320; ++x) {
    if (*picture.GetPixel(x, 49) & 0xFF0000) blue.push_back(x - 60);
  }
  EXPECT_EQ(blue, (std::vector<long>{52, 148}));
}

TEST(ScrollablePreview, ZoomsAboutTheTopLeftAndFitsAgain) {
  struct : CZR_Dialog {
    void InitControls() override { AttachControls({{"mat "_code, &preview}}); }
    CZR_VyrnControlObjectPreviewScrollable preview;
  } window;
  window.CreateWindow(ZR_FIXTURES "/Mat");
  window.Show(true);
  auto& preview = window.preview;
  const ObjectPtr box = Box(1, 1, 10.5, 7.5);
  preview.SetObjects({box.get()});
  const double fitted = preview.GetZoom();
  EXPECT_NEAR(preview.DocToView({1, 1}).x, 25, 1e-6);

  for (int i = 0; i < 10; ++i) preview.ZoomIn();
  preview.OnMouseDown({.at = {500, 500}});
  preview.OnMouseMove({.at = {300, 400}});
  const auto corner = [&] {
    const CZR_DoubleRect visible = preview.GetVisibleRect();
    return preview.ViewToDoc({visible.left, visible.top});
  };
  const Point before = corner();
  EXPECT_GT(before.x, 1.5);
  preview.ZoomIn();
  EXPECT_NEAR(corner().x, before.x, 0.01);
  EXPECT_NEAR(corner().y, before.y, 0.01);

  preview.ZoomToFit();
  EXPECT_DOUBLE_EQ(preview.GetZoom(), fitted);
  for (int i = 0; i < 20; ++i) preview.ZoomOut();
  EXPECT_DOUBLE_EQ(preview.GetZoom(), 0.1);
}

}  // namespace
