#include "draw/Image.h"

#include <gmock/gmock.h>
#include <png.h>

#include <array>
#include <filesystem>

#include "core/platform/Platform.h"
#include "draw/DrawContext.h"
#include "draw/Icon.h"

namespace {
using ::testing::ElementsAre;

CZR_Image MakeImage(long width, long height, int bits, const Bytes& pixels) {
  CZR_Image image(width, height, bits);
  std::copy(pixels.begin(), pixels.end(), image.GetPixelAddress(0, 0));
  return image;
}

// A header that promises width x height pixels, with the given data behind it.
Bytes MakePng(png_uint_32 width, png_uint_32 height, int colorType, const Bytes& row) {
  Bytes written;
  png_structp png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
  png_infop info = png_create_info_struct(png);
  png_set_write_fn(
      png, &written,
      [](png_structp from, png_bytep bytes, std::size_t count) {
        auto& to = *static_cast<Bytes*>(png_get_io_ptr(from));
        to.insert(to.end(), bytes, bytes + count);
      },
      nullptr);
  png_set_IHDR(png, info, width, height, 8, colorType, PNG_INTERLACE_NONE, 0, 0);
  const png_color palette[] = {{9, 8, 7}, {1, 2, 3}};
  const png_byte alphas[] = {0};
  if (colorType == PNG_COLOR_TYPE_PALETTE) {
    png_set_PLTE(png, info, palette, 2);
    png_set_tRNS(png, info, alphas, 1, nullptr);
  }
  png_write_info(png, info);
  if (!row.empty()) png_write_row(png, row.data());
  png_destroy_write_struct(&png, &info);
  return written;
}
}  // namespace

TEST(Image, FitsIntoASizeAndTurns) {
  EXPECT_EQ(CZR_Image(400, 100, 24).ResizedCopy(200, 200, true).GetRect(), (CZR_Rect{0, 0, 200, 50}));
  EXPECT_EQ(CZR_Image(100, 400, 24).ResizedCopy(200, 200, true).GetRect(), (CZR_Rect{0, 0, 50, 200}));
  EXPECT_THAT(MakeImage(4, 1, 8, {0, 100, 200, 100}).ResizedCopy(2, 1, false).GetPixels(), ElementsAre(33, 150));

  const CZR_Image image = MakeImage(2, 1, 24, {1, 2, 3, 4, 5, 6});
  CZR_Image turned = image;
  turned.Rotate(90);
  EXPECT_EQ(turned.GetRect(), (CZR_Rect{0, 0, 1, 2}));
  EXPECT_EQ(turned.GetPixels(), image.GetPixels());
  turned.Rotate(45);
  turned.Rotate(90);
  EXPECT_THAT(turned.GetPixels(), ElementsAre(4, 5, 6, 1, 2, 3));
}

TEST(Image, MasksAndBlendsWhatOverlaps) {
  const CZR_Image image = MakeImage(3, 1, 32, {0, 0, 0, 0, 0, 0, 0, 200, 0, 0, 0, 100});
  EXPECT_THAT(image.ExtractAlphaMask(8, nullptr, 128).GetPixels(), ElementsAre(255, 55, 255));
  const CZR_Rect beyond{2, 0, 4, 2};
  EXPECT_THAT(image.ExtractAlphaMask(8, &beyond, 128).GetPixels(), ElementsAre(255, 0, 0, 0));

  CZR_Image paper(2, 2, 24);
  CZR_Image ink(2, 2, 24);
  ink.FillPacked(0xFFFFFF);
  paper.DrawImageInRect(ink, {-1, -1, 1, 1}, 0.5);
  ink.CopyInto(paper, 1, 1);
  EXPECT_THAT(paper.GetPixels(), ElementsAre(127, 127, 127, 0, 0, 0, 0, 0, 0, 255, 255, 255));
}

TEST(Image, SharpensAllDepthsAndNothingEven) {
  CZR_Image image(7, 7, 32);
  image.FillPacked(0x808080);
  image.SetAlphaAll(0.5);
  const CZR_Image before = image;
  image.Sharpen();
  EXPECT_EQ(image.GetPixels(), before.GetPixels());
  image.GetPixelAddress(3, 3)[0] = 138;
  image.Sharpen();
  EXPECT_EQ(image.GetPixelAddress(3, 3)[0], 143);
  EXPECT_EQ(image.GetPixelAddress(3, 3)[1], 128);
}

TEST(Png, ComesBackAsItWas) {
  CZR_Image image = MakeImage(2, 1, 32, {200, 100, 50, 128, 10, 20, 30, 255});
  image.m_nDpiX = 96;
  const Bytes png = image.EncodePng().value();
  EXPECT_EQ(ZR_DecodePng(png)->GetPixels(), image.GetPixels());
  CZR_ImagePng read;
  ASSERT_TRUE(read.Decode(png));
  EXPECT_THAT(read.GetPixels(), ElementsAre(100, 50, 25, 128, 10, 20, 30, 255));
  EXPECT_EQ(read.m_nDpiX, 96);
  EXPECT_EQ(read.m_nDpiY, 72);
  read.Unpremultiply();
  EXPECT_THAT(read.GetPixels(), ElementsAre(200, 100, 50, 128, 10, 20, 30, 255));

  ASSERT_TRUE(read.Decode(MakePng(2, 1, PNG_COLOR_TYPE_PALETTE, {0, 1})));
  EXPECT_THAT(read.GetPixels(), ElementsAre(0, 0, 0, 0, 1, 2, 3, 255));
  ASSERT_TRUE(read.Decode(MakePng(1, 1, PNG_COLOR_TYPE_GRAY, {7})));
  EXPECT_THAT(read.GetPixels(), ElementsAre(7, 7, 7));
}

TEST(Png, RefusesDamageAndBoasting) {
  CZR_ImagePng read;
  const Bytes png = CZR_Image(40, 40, 32).EncodePng().value();
  for (std::size_t length = 0; length + 12 < png.size(); ++length) EXPECT_FALSE(read.Decode({png.data(), length}));
  for (std::size_t i = 8; i < png.size(); ++i) {
    Bytes damaged = png;
    damaged[i] ^= 0x55;
    read.Decode(damaged);
  }
  EXPECT_FALSE(read.Decode(MakePng(1000000, 1000000, PNG_COLOR_TYPE_RGBA, {})));
}

TEST(DrawContext, TakesImagesAtAnyPlaceAndGivesThemBack) {
  CZR_DrawContext context;
  ASSERT_TRUE(context.CreateSurface(2, 2, SurfaceKind::Argb));
  context.PutImage(MakeImage(2, 2, 32, {0, 0, 0, 0, 0, 0, 0, 0, 1, 1, 1, 255, 200, 100, 50, 128}), -1, -1);
  context.PutImage(MakeImage(1, 2, 8, {5, 6}), 1, 0, true);
  context.PutImage(MakeImage(1, 1, 8, {5}), 2, 5);
  const CZR_Image image = context.CreateImage();
  EXPECT_THAT(image.GetPixels(), ElementsAre(200, 100, 50, 128, 6, 6, 6, 255, 0, 0, 0, 0, 5, 5, 5, 255));
}

TEST(DrawContext, SavesAPictureThatFits) {
  CZR_DrawContext context;
  ASSERT_TRUE(context.CreateSurface(400, 100, SurfaceKind::Argb));
  context.FillAllReplace(0x0000FF, 0.5);
  const CZR_Path path(std::string(testing::TempDir() + "scaled.png"));
  ASSERT_TRUE(context.SaveScaledPng(path, 100, 100));
  const std::optional<CZR_Image> read = ZR_DecodePng(path.ReadWholeFile().value());
  ASSERT_TRUE(read);
  EXPECT_EQ(read->GetRect(), (CZR_Rect{0, 0, 100, 25}));
  EXPECT_EQ(read->GetPixel(50, 12), 0xFF0000FF);
  EXPECT_EQ(read->GetAlphaAt(50, 12), 128);
  std::filesystem::remove(path.GetPath().c_str());
}

TEST(Icon, IsDrawnInThePixelsItIsShownIn) {
  CZR_Point<long> asked;
  ZR_Platform().renderPicture = [&](const CZR_Path&, long width, long height) {
    asked = {width, height};
    return Bytes(static_cast<std::size_t>(width * height * 4), 255);
  };
  CZR_DrawContext context;
  ASSERT_TRUE(context.CreateSurface(40, 40, SurfaceKind::Argb, 2));
  context.DrawIcon(CZR_Icon("arrow.svg"), CZR_Rect{8, 8, 24, 24});
  EXPECT_EQ(asked, (CZR_Point<long>{32, 32}));
  context.DrawIcon(CZR_Icon::CreateSolidColorIcon(0x0000FF, 24), CZR_Rect{0, 0, 4, 4});
  ZR_Platform() = {};
  const CZR_Image image = context.CreateImage();
  EXPECT_EQ(image.GetPixel(7, 7), 0xFF0000FF);
  EXPECT_EQ(image.GetAlphaAt(8, 8), 0);
  EXPECT_EQ(image.GetPixel(47, 47), 0xFFFFFFFF);
}

TEST(DrawContext, ShrinksPicturesWithoutWhatIsTransparent) {
  CZR_Image image(40, 40, 32);
  image.FillPacked(0xFFFFFF);
  for (long y = 0; y < 40; ++y)
    for (long x = y % 2; x < 40; x += 2)
      std::copy_n(std::array<std::uint8_t, 4>{255, 0, 0, 0}.data(), 4, image.GetPixelAddress(x, y));
  CZR_DrawContext context;
  ASSERT_TRUE(context.CreateSurface(10, 10, SurfaceKind::Argb));
  context.DrawImage(image, CZR_Rect{0, 0, 10, 10});
  const CZR_Image shown = context.CreateImage();
  EXPECT_NEAR(shown.GetAlphaAt(5, 5), 128, 3);
  EXPECT_GE(shown.GetPixelAddress(5, 5)[1], 250);
}
