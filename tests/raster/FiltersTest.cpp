/*
 * Checks the filters in two ways: tiny pictures whose results are listed byte by byte, and larger
 * ones, drawn here, of which only a property is tested, such as the mean, the number of colours or
 * the distance to the colours that were drawn. Random numbers come from generators with fixed
 * seeds, so each run sees the same pictures. The quantizing tests read the palette and the index
 * of each pixel from the map that ZR_QuantizeImage returns, and ZR_SettleSoftEdges then changes
 * such a map in place.
 */
#include <numeric>

#include "raster/filters/Blur.h"
#include "raster/filters/Despeckle.h"
#include "raster/filters/Median.h"
#include "raster/filters/SoftEdges.h"
#include "raster/filters/Tone.h"
#include "tests/raster/Pictures.h"

namespace {

// Averages all bytes, whatever channel they belong to. The start value 0.0 makes the sum a double;
// an empty picture would give no number.
double MeanOf(const CZR_Image& image) {
  return std::accumulate(image.GetPixels().begin(), image.GetPixels().end(), 0.0) / double(image.GetPixels().size());
}

// Rows follow each other without padding, so the size is simply width times height times the bytes
// of a pixel.
CZR_Image Noise(long width, long height, int bits) {
  Bytes pixels(std::size_t(width * height * bits / 8));
  std::ranges::generate(pixels, std::minstd_rand(7));
  return ImageOf(width, bits, pixels);
}

}  // namespace

TEST(Filters, SmallPictures) {
  using enum DitherMethod;
  // Fractions are cut off: the first pixel has the mean 61 / 3 = 20 and the middle (10 + 31) / 2 =
  // 20, and pure green has a luma of 149.7, which gives 149.
  const CZR_Image colors = ImageOf(4, 24, {10, 20, 31, 255, 0, 0, 0, 255, 0, 255, 255, 255});
  // 127 and 128 lie on both sides of the limit. With three levels the step is 255 / 2 = 127, so
  // the three values in the middle become 127 and 255 becomes 254; a single level gives black and
  // white all the same.
  const CZR_Image greys = ImageOf(5, 8, {0, 100, 127, 128, 255});
  const CZR_Image speck = ImageOf(4, 8, {9, 9, 9, 9, 9, 200, 9, 9, 9, 9, 9, 9});
  // Blurring by 2 weighs the pixels 1, 2, 3, 2, 1 in ninths and repeats the border: the first 90
  // counts 3 + 2 + 1 times and gives 60. A width of 1.9 works as 1, with quarters 1, 2, 1, and
  // alpha stays. Floyd passes 7/16 of the error to the right, so a second 100 becomes 143 and
  // turns white, and 5/16 downwards: 96 + 31 = 127 is still black, but the next, 100 + 39, is
  // white.
  const std::pair<CZR_Image, Bytes> kCases[] = {
      {ZR_Grayscale(colors), {20, 85, 85, 255}},
      {ZR_Grayscale(colors, GreyMethod::Largest), {31, 255, 255, 255}},
      {ZR_Grayscale(colors, GreyMethod::Smallest), {10, 0, 0, 255}},
      {ZR_Grayscale(colors, GreyMethod::Desaturation), {20, 127, 127, 255}},
      {ZR_Grayscale(colors, GreyMethod::Luma, 255, {Ordered}), {18, 76, 149, 255}},
      {ZR_Grayscale(colors, GreyMethod::Blue), {31, 0, 0, 255}},
      {ZR_Grayscale(greys, GreyMethod::Luma, 1), {0, 0, 0, 255, 255}},
      {ZR_Grayscale(greys, GreyMethod::Average, 3), {0, 127, 127, 127, 254}},
      {ZR_BlackWhite(greys, 127), {0, 0, 0, 255, 255}},
      {ZR_BlackWhite(ImageOf(2, 8, {100, 100}), 127, {Floyd}), {0, 255}},
      {ZR_BlackWhite(ImageOf(1, 8, {100, 96, 100}), 127, {Floyd}), {0, 0, 255}},
      {ZR_BlackWhite(ImageOf(2, 8, Bytes(4, 128)), 127, {Ordered, DitherPattern::Dot, 2}), {255, 0, 255, 0}},
      {ZR_BlackWhite(ImageOf(3, 8, Bytes(9, 113)), 127, {Ordered, DitherPattern::Corner, 3}),
       {255, 255, 0, 255, 0, 0, 255, 0, 0}},
      {ZR_ClosestColor(colors, 0x0000FF, 100), {0, 0, 255, 255}},
      {ZR_ClosestColor(colors, 0x0000FF, 0), {255, 0, 255, 255}},
      {ZR_Brightness(greys, 50, 0), {63, 163, 190, 191, 255}},
      {ZR_Brightness(ImageOf(1, 32, {100, 200, 127, 7}), 0, 100), {73, 255, 127, 7}},
      {ZR_Brightness(ImageOf(2, 8, {255, 0}), -90, -20, 255), {71, 0}},
      {ZR_GaussianBlur(ImageOf(6, 8, {90, 0, 0, 0, 180, 0}), 2), {60, 30, 30, 40, 60, 40}},
      {ZR_GaussianBlur(ImageOf(1, 32, {0, 0, 0, 1, 40, 80, 120, 2}), 1.9), {10, 20, 30, 1, 30, 60, 90, 2}},
      {ZR_HighPass(greys, 0), Bytes(5, 128)},
      {ZR_Median(speck, 1), Bytes(12, 9)},
      {ZR_Median(speck, 9), Bytes(12, 9)},
      {ZR_MedianInside(ImageOf(4, 8, {1, 2, 3, 4, 1, 2, 3, 4, 1, 2, 3, 4}), 10), {2, 2, 3, 3, 2, 2, 3, 3, 2, 2, 3, 3}},
      {ZR_MedianInside(speck, 11), speck.GetPixels()},
      {ZR_Despeckle(ImageOf(5, 8, {9, 9, 200, 250, 250})), {9, 9, 250, 250, 250}},
      {ZR_Despeckle(ImageOf(2, 24, {255, 0, 0, 255, 255, 255})), {255, 0, 0, 255, 255, 255}},
      {ZR_Quantize(ImageOf(2, 24, {0, 0, 0, 255, 11, 0}), 1), {127, 5, 0, 127, 5, 0}},
      {ZR_Quantize(ImageOf(3, 32, {1, 5, 0, 255, 0, 0, 0, 255, 0, 0, 0, 9})), {1, 5, 0, 0, 0, 0, 2, 1, 1}},
      {ZR_QuantizeSimple(ImageOf(3, 8, {10, 11, 200})), {11, 11, 11, 11, 11, 11, 200, 200, 200}},
      {ZR_QuantizeSimple(ImageOf(2, 8, {0, 200}), 1), Bytes(6, 100)},
  };
  for (const auto& row : kCases) EXPECT_EQ(row.first.GetPixels(), row.second) << "row " << &row - kCases;
}

TEST(Filters, DitheringKeepsTheMeanOfARamp) {
  CZR_Image ramp(512, 48, 8);
  // The index runs on through all rows, as they lie together in memory. Each row goes from 0 to
  // 255 with every value twice, which makes the mean 127.5.
  for (long i = 0; i < 512 * 48; ++i) *ramp.GetPixelAddress(i, 0) = std::uint8_t(i % 512 / 2);
  std::vector<Dither> all{{DitherMethod::Floyd}, {DitherMethod::Jarvis}, {DitherMethod::Stucki}};
  // The four patterns in nine sizes each, besides the three methods that spread the error.
  for (int pattern = 0; pattern < 4; ++pattern)
    for (long size = 2; size <= 10; ++size) all.push_back({DitherMethod::Ordered, DitherPattern(pattern), size});
  for (const Dither& dither : all) {
    SCOPED_TRACE(testing::Message() << int(dither.method) << " " << int(dither.pattern) << " " << dither.size);
    // The result may be off by 3 percent, about 3.8 grey values.
    EXPECT_NEAR(MeanOf(ZR_BlackWhite(ramp, 128, dither)), 127.5, 0.03 * 127.5);
    EXPECT_NEAR(MeanOf(ZR_Grayscale(ramp, GreyMethod::Average, 4, dither)), 127.5, 0.03 * 127.5);
    // Pure white and pure black must stay free of dots with every method.
    EXPECT_EQ(MeanOf(ZR_BlackWhite(ImageOf(10, 8, Bytes(100, 255)), 128, dither)), 255);
    EXPECT_EQ(MeanOf(ZR_BlackWhite(CZR_Image(10, 10, 8), 128, dither)), 0);
  }
}

TEST(Filters, HighPassKeepsOnlyWhatIsFine) {
  CZR_Image paper = ImageOf(41, 8, Bytes(41 * 41, 255));
  *paper.GetPixelAddress(20, 20) = 0;
  const CZR_Image passed = ZR_HighPass(paper);
  // The dot is far darker than its blurred surroundings, so it ends at the lower limit.
  EXPECT_EQ(*passed.GetPixelAddress(20, 20), 0);
  // Flat paper turns into the middle grey, whatever its own brightness was.
  EXPECT_NEAR(*passed.GetPixelAddress(10, 30), 128, 8);
}

TEST(Filters, QuantizingKeepsTheFrequentColors) {
  CZR_Image image = Quarters(40, 40);
  const CZR_Image noise = Noise(40, 40, 24);
  // Only the lowest three bits change, so a value moves by 7 at most and the four colours stay far
  // apart.
  for (long i = 0; i < 40 * 40 * 3; ++i) image.GetPixelAddress(0, 0)[i] ^= noise.GetPixels()[i] & 7;
  const CZR_PaletteIndexMap map = ZR_QuantizeImage(image, 4, false);
  ASSERT_EQ(map.palette.size(), 4u);
  // The last pixel lies in the yellow quarter, and the palette goes from dark to bright.
  EXPECT_EQ(map.indices.back(), 3);  // yellow is the brightest
  EXPECT_LE(Difference(ZR_QuantizeSimple(image, 4), Quarters(40, 40)), 5);
  for (const int colors : {1, 2, 16, 256}) {
    for (const CZR_Image& result : {ZR_Quantize(noise, colors), ZR_QuantizeSimple(noise, colors)}) {
      EXPECT_LE(std::ssize(result.GetPalette()), colors);
      // Noise has plenty of colours, so at least an eighth of the palette, rounded up, must be
      // used: 1, 1, 2 and 32 entries.
      EXPECT_GE(std::ssize(result.GetPalette()), (colors + 7) / 8);
    }
  }
}

// Discs of a few colours on a ground, and a line of the last one, with the noise and the soft edges of a photograph.
TEST(Filters, EachColorOfAFlatDrawingIsFound) {
  std::mt19937 random(3);
  const auto distance = [](const ZR_RGBA& a, const ZR_RGBA& b) {
    return std::hypot(a.red - b.red, a.green - b.green, a.blue - b.blue);
  };
  const auto nearest = [&](const std::vector<ZR_RGBA>& palette, const ZR_RGBA& color) {
    // With an empty palette the distance stays infinite, so the first colour is accepted at once.
    double least = INFINITY;
    for (const ZR_RGBA& each : palette) least = std::min(least, distance(each, color));
    return least;
  };
  for (std::size_t drawing = 0; drawing < 60; ++drawing) {
    std::vector<ZR_RGBA> colors;
    while (colors.size() < 3 + drawing % 4) {
      // Braces are evaluated from left to right, so the three calls give red, green and blue in
      // this order everywhere.
      const ZR_RGBA color{std::uint8_t(random()), std::uint8_t(random()), std::uint8_t(random()), 255};
      if (nearest(colors, color) > 90) colors.push_back(color);
    }
    CZR_Image image(200, 200, 24);
    for (long y = 0; y < 200; ++y) {
      for (long x = 0; x < 200; ++x) {
        // The last colour fills only rows 21 to 31, and the first is the ground.
        std::size_t color = y > 20 && y < 32 ? colors.size() - 1 : 0;
        for (std::size_t i = 1; i + 1 < colors.size(); ++i) {
          // A later disc covers an earlier one, and the radius shrinks with the index: 48, 28, 21
          // and 18 pixels.
          if (std::hypot(x - 40. - 30. * double(i), y - 100. - 20. * double(i % 2)) < 40. / double(i) + 8) color = i;
        }
        std::ranges::copy(std::array{colors[color].red, colors[color].green, colors[color].blue},
                          image.GetPixelAddress(x, y));
      }
    }
    // The blur has to come before the noise, or it would smooth the noise away.
    image = ZR_GaussianBlur(std::move(image), 1);
    for (std::uint8_t& value : std::span(image.GetPixelAddress(0, 0), 200 * 200 * 3))
      value = std::uint8_t(std::clamp(int(value) + int(random() % 9) - 4, 0, 255));
    const std::vector<ZR_RGBA> palette = ZR_QuantizeImage(image, int(colors.size()), true).palette;
    // The colours are more than 90 apart, so no palette entry can be within 45 of two of them:
    // with as many entries as colours, each must have its own.
    for (const ZR_RGBA& color : colors)
      EXPECT_LT(nearest(palette, color), 45) << drawing << ": " << int(color.red) << ", " << int(color.green);
  }
}

TEST(Filters, WhatIsTransparentTakesNoColorAndNoEdge) {
  constexpr ZR_RGBA kBlue{20, 60, 160, 255}, kRed{220, 40, 40, 255}, kYellow{240, 200, 40, 255}, kUnseen{0, 0, 0, 0};
  CZR_Image logo(90, 40, 32);
  for (long y = 0; y < 40; ++y) {
    for (long x = 0; x < 90; ++x) {
      // Three squares of 20 by 20, so 400 pixels for each colour.
      const bool isInside = y >= 10 && y < 30 && x % 30 >= 10;
      const ZR_RGBA& color = !isInside ? kUnseen : x < 30 ? kBlue : x < 60 ? kRed : kYellow;
      std::ranges::copy(std::array{color.red, color.green, color.blue, color.alpha}, logo.GetPixelAddress(x, y));
    }
  }
  const CZR_PaletteIndexMap map = ZR_QuantizeImage(logo, 3, true);
  std::array<long, 3> pixels{};
  for (const std::int16_t index : map.indices) {
    // Transparent pixels are black underneath. If they took one of the three entries, two colours
    // of the logo would have to share another and the counts would differ.
    if (index != map.kNone) ++pixels[std::size_t(index)];
  }
  EXPECT_EQ(pixels, (std::array<long, 3>{400, 400, 400}));
}

// A crest: along navy and yellow there must be no thread of red, but a red line that is drawn there stays.
TEST(Filters, SoftEdgesGoToTheirSides) {
  constexpr ZR_RGBA kNavy{20, 30, 90, 255}, kYellow{250, 210, 40, 255}, kRed{200, 30, 30, 255},
      kWhite{255, 255, 255, 255};
  const auto countRed = [&](bool hasLine) {
    CZR_Image crest(90, 60, 24);
    for (long y = 0; y < 60; ++y) {
      for (long x = 0; x < 90; ++x) {
        // The red field at the bottom puts red into the palette. Halfway between navy and yellow
        // lies 135, 120, 65, which is 116 from red but 148 from either side, so going by the
        // nearest colour alone would draw a red thread.
        const ZR_RGBA color = y > 45 ? (x < 45 ? kRed : kWhite) : x < 45 ? kNavy : kYellow;
        const ZR_RGBA drawn = hasLine && y < 40 && std::abs(x - 45) < 2 ? kRed : color;
        std::ranges::copy(std::array{drawn.red, drawn.green, drawn.blue}, crest.GetPixelAddress(x, y));
      }
    }
    crest = ZR_GaussianBlur(std::move(crest), hasLine ? 1 : 2);
    CZR_PaletteIndexMap map = ZR_QuantizeImage(crest, 4, true);
    // Needs the picture as it was quantized, as well as the map that it corrects.
    ZR_SettleSoftEdges(crest, map);
    // The position of red in the palette is not fixed, so the entry closest to it is looked up:
    // red scores about 60, navy and yellow about 300.
    const auto red = std::ranges::min_element(
        map.palette, {}, [](const ZR_RGBA& each) { return std::abs(each.red - 200) + each.green + each.blue; });
    // Counts the top 35 rows only, well above the red field and the lower end of the line at row
    // 40.
    return std::count(map.indices.begin(), map.indices.begin() + 90 * 35, red - map.palette.begin());
  };
  EXPECT_EQ(countRed(false), 0);
  // This asks for more than one red pixel a row on average; the drawn line is three wide.
  EXPECT_GT(countRed(true), 35);
}
