#include "raster/ImageEffects.h"
#include "tests/raster/Pictures.h"

TEST(ImageEffects, EverySettingChangesThePictureAndNoneItsAlpha) {
  using Settings = CZR_VyrnImageFxSettings;
  using enum ImageEffect;
  CZR_Image photo = ReadByMagick("rose:");
  for (long x = 0; x < photo.GetWidth(); ++x) photo.GetPixelAddress(x, 3)[3] = std::uint8_t(3 * x);
  const Settings ordered{.ditherMethod = DitherMethod::Ordered}, diffused{.halftoneType = Settings::ErrorDiffusion};
  const struct {
    ImageEffect effect;
    Settings start;
    int Settings::*setting;
    std::vector<int> values;
  } kCases[] = {
      {BlackWhite, {}, &Settings::threshold, {0, 100, 128, 200}},
      {BlackWhite, {}, &Settings::ditherMethod, {0, 1, 2, 3, 4}},
      {BlackWhite, ordered, &Settings::matrix, {0, 1, 2}},
      {Grayscale, {}, &Settings::greyMethod, {0, 1, 2, 3, 4, 5, 6, 7}},
      {Grayscale, {}, &Settings::levels, {2, 3, 16, 255}},
      {Grayscale, {.levels = 4}, &Settings::ditherMethod, {0, 1, 2, 3, 4}},
      {Grayscale, ordered, &Settings::pattern, {0, 1, 2, 3}},
      {Brightness, {}, &Settings::brightness, {-100, 0, 1, 100}},
      {Brightness, {}, &Settings::contrast, {-100, 0, 1, 100}},
      {Halftone, {.matrix = 0}, &Settings::pattern, {0, 1, 2, 3}},
      {Halftone, {}, &Settings::matrix, {0, 1, 2}},
      {Halftone, diffused, &Settings::kernel, {0, 1, 2}},
  };
  for (const auto& row : kCases) {
    std::set<Bytes> seen;
    for (Settings settings = row.start; const int value : row.values) {
      SCOPED_TRACE(testing::Message() << "row " << &row - kCases << ", value " << value);
      settings.*row.setting = value;
      const CZR_Image result = ZR_ApplyImageEffect(row.effect, settings, photo);
      EXPECT_TRUE(seen.insert(result.GetPixels()).second);
      EXPECT_EQ(result.ExtractAlphaMask(8, nullptr, 255).GetPixels(),
                photo.ExtractAlphaMask(8, nullptr, 255).GetPixels());
    }
  }
}
