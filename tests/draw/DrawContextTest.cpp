#include "draw/DrawContext.h"

#include <gtest/gtest.h>

#include <cstring>

namespace {
std::uint32_t PixelAt(CZR_DrawContext& context, long x, long y) {  // 0xAARRGGBB
  context.Flush();
  std::uint32_t pixel = 0;
  std::memcpy(&pixel, context.GetPixelData() + y * context.GetStride() + x * 4, 4);
  return pixel;
}
}  // namespace

TEST(DrawContext, KeepsItsPictureOnlyForTheSameSurface) {
  CZR_DrawContext context;
  context.FillAll(0xFFEEEEEE);
  ASSERT_TRUE(context.CreateSurface(0, -5, SurfaceKind::Argb));
  EXPECT_EQ(context.GetRect(), (CZR_Rect{0, 0, 1, 1}));
  context.FillAll(0xFF3322EE);
  ASSERT_TRUE(context.CreateSurface(1, 1, SurfaceKind::Argb));
  EXPECT_EQ(PixelAt(context, 0, 0), 0xFFEE2233);
  ASSERT_TRUE(context.CreateSurface(1, 1, SurfaceKind::Mask));
  EXPECT_EQ(*context.GetPixelData(), 0);
  ASSERT_TRUE(context.CreateSurface(100000, 10, SurfaceKind::Argb));
  EXPECT_EQ(context.GetRect(), (CZR_Rect{0, 0, 32767, 10}));
}

TEST(DrawContext, PaintsSharplyAtEveryDeviceScale) {
  CZR_DrawContext screen;
  ASSERT_TRUE(screen.CreateSurface(10, 10, SurfaceKind::Rgb, 2));
  EXPECT_EQ(screen.GetPixelWidth(), 20);
  screen.FillRect(CZR_DoubleRect{1.5, 0, 3, 1}, 0x0000FF);
  EXPECT_EQ(PixelAt(screen, 2, 0) & 0xFFFFFF, 0u);
  EXPECT_EQ(PixelAt(screen, 3, 0) & 0xFFFFFF, 0xFF0000u);

  CZR_DrawContext copy;
  ASSERT_TRUE(copy.CreateSurface(10, 10, SurfaceKind::Argb, 2));
  const CZR_Rect source{1, 0, 5, 5}, destination{4, 4, 9, 9};
  screen.BlitRectTo(&source, copy, &destination);
  EXPECT_EQ(PixelAt(copy, 9, 8), 0xFFFF0000);
  EXPECT_EQ(PixelAt(copy, 8, 8), 0xFF000000);
  EXPECT_EQ(PixelAt(copy, 7, 8), 0u);
}

TEST(DrawContext, MasksAGroup) {
  CZR_DrawContext context;
  ASSERT_TRUE(context.CreateSurface(4, 1, SurfaceKind::Argb));
  context.PushGroup();
  context.FillRect(CZR_Rect{0, 0, 2, 1}, 0);
  DrawPattern mask = context.PopGroup();
  context.PushGroup();
  context.FillAll(0x00FF00);
  context.PopGroupAndMask(std::move(mask));
  EXPECT_EQ(PixelAt(context, 1, 0), 0xFF00FF00);
  EXPECT_EQ(PixelAt(context, 2, 0), 0u);
}

TEST(DrawContext, PaintsOnAfterWhatCannotBePainted) {
  CZR_DrawContext context;
  context.FillRect(CZR_Rect{0, 0, 1, 1}, 0);  // without a surface
  ASSERT_TRUE(context.CreateSurface(1, 1, SurfaceKind::Argb));
  context.Save();
  context.Scale(0, 5);
  context.FillRect(CZR_Rect{0, 0, 1, 1}, 0);
  context.Restore();
  context.SelectFont({.size = 1000000000});
  context.DrawText("huge", 0, 0);
  context.FillAll(0x0000FF);
  EXPECT_EQ(PixelAt(context, 0, 0), 0xFFFF0000);
}
