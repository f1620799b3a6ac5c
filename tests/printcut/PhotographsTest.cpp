#include <gmock/gmock.h>

#include "geometry/Lines.h"
#include "printcut/Camera.h"
#include "printcut/Rectify.h"
#include "printcut/SheetAnalysis.h"
#include "raster/codecs/ImageFormats.h"
#include "tests/printcut/ScanningSheet.h"
#include "tests/raster/Pictures.h"

namespace {

// The middle of what is red, as a share of the picture's sides.
Point FindRed(const CZR_Image& image) {
  Point sum;
  double count = 0;
  for (long y = 0; y < image.GetHeight(); ++y) {
    for (long x = 0; x < image.GetWidth(); ++x) {
      const std::uint8_t* const pixel = image.GetPixelAddress(x, y);
      if (pixel[0] - pixel[1] > 100) sum = sum + Point{double(x) + 0.5, double(y) + 0.5}, ++count;
    }
  }
  return {sum.x / count / double(image.GetWidth()), sum.y / count / double(image.GetHeight())};
}

CZR_Image InPerspective(const CZR_Image& image) {
  TestFile("sheet.bmp").WriteWholeFile(ZR_AsText(*ZR_EncodeImage(image, ImageFormat::Bmp)));
  const long w = image.GetWidth(), h = image.GetHeight();
  const std::string pairs = ZR_FormatText("0,0 %d,%d  %d,0 %d,0  %d,%d %d,%d  0,%d 0,%d", w / 10, h / 20, w,
                                          w * 19 / 20, w, h, w, h, h, h * 19 / 20);
  return *ZR_LoadImage(Magick("sheet.bmp -filter point -distort Perspective '" + pairs + "'", "slanted.bmp", "bmp3:"));
}

}  // namespace

TEST(Photographs, AScanningSheetIsFoundHoweverItWasTaken) {
  for (const long rows : {1200, 1800}) {
    const CZR_Image straight = ScanningSheet{rows}.Photograph();
    for (const CZR_Image& photograph : {straight, InPerspective(straight)}) {
      const std::optional<CZR_Image> sheet = ZR_AnalyzeSheet(photograph);
      ASSERT_TRUE(sheet) << rows;
      const Point cross = Point{20, 20} + FindRed(*sheet) * 263;
      EXPECT_LE(ZR_Distance(cross, kTestCross), 1) << rows << ": " << cross.x << ", " << cross.y;
    }
  }
}

TEST(Photographs, WhatIsNoSheetIsRefused) {
  for (const CZR_Image& photograph :
       {CZR_Image(), CZR_Image(1, 4000, 24), CZR_Image(640, 480, 32), Quarters(640, 480),
        ScanningSheet{.hasCorners = false}.Photograph(), ScanningSheet{.topMarks = 3}.Photograph()}) {
    EXPECT_FALSE(ZR_AnalyzeSheet(photograph));
  }
}

TEST(Photographs, CornersKeepTheirRolesAndMustSpanAnArea) {
  const CZR_Image scan = Quarters(200, 100, true);
  const Corners whole{{{0, 0}, {200, 0}, {200, 100}, {0, 100}}}, crosswise{whole[1], whole[0], whole[3], whole[2]};
  const CZR_Image upright = ZR_ScanCutRectify(scan, whole, {12.3, 2}).value();
  EXPECT_EQ(upright.GetRect(), (CZR_Rect{0, 0, 885, 144}));
  EXPECT_EQ(upright.GetPixel(100, 30), ZR_ScanCutRectify(scan, crosswise, {12.3, 2})->GetPixel(785, 30));
  EXPECT_NE(upright.GetPixel(100, 30), upright.GetPixel(785, 30));

  for (const Corners& flat : {Corners{}, Corners{{{0, 0}, {100, 50}, {200, 100}, {0, 100}}},
                              Corners{{{NAN, 0}, {200, 0}, {200, 100}, {0, 100}}}}) {
    EXPECT_FALSE(ZR_ScanCutRectify(scan, flat, {12, 12}));
  }
  for (const Point size : {Point{0, 12}, {12, 63360}}) EXPECT_FALSE(ZR_ScanCutRectify(scan, whole, size));
}

TEST(Photographs, TheStrongestCornerIsFound) {
  CZR_Image picture(100, 80, 24);
  EXPECT_FALSE(FindStrongestCorner(picture));
  for (long y = 30; y < 80; ++y) std::fill_n(picture.GetPixelAddress(40, y), 3 * 60, 255);
  EXPECT_LE(ZR_Distance(FindStrongestCorner(picture).value(), {40, 30}), 4);
}

TEST(Photographs, ACamerasFrameIsDecodedUnlessItIsCutOff) {
  const Bytes frame{235, 128, 16, 128, 9, 9, 81, 90, 81, 240, 9, 9};  // white, black; red, red
  EXPECT_LE(
      Difference(ZR_DecodeYuyv(frame, 2, 2, 6).value(), ImageOf(2, 24, {255, 255, 255, 0, 0, 0, 255, 0, 0, 255, 0, 0})),
      1);
  EXPECT_FALSE(ZR_DecodeYuyv(frame, 2, 3, 6));
}
