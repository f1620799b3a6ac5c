/*
 * Applies each effect to one photo with a series of values for a single setting. A set of the
 * results shows whether two values give the same picture, and the alpha is compared with that of
 * the photo each time. Each row of the table holds the effect, the settings to start from, a
 * function that sets one member, and the values.
 */
#include "raster/ImageEffects.h"
#include "tests/raster/Pictures.h"

// The member is a template argument, so each instance has the same plain signature and fits into
// the table. The cast turns the number into the type of the member, an enum for instance.
template <auto kMember>
static void Set(CZR_VyrnImageFxSettings& settings, int value) {
  settings.*kMember = std::remove_cvref_t<decltype(settings.*kMember)>(value);
}

TEST(ImageEffects, EverySettingChangesThePictureAndNoneItsAlpha) {
  using Settings = CZR_VyrnImageFxSettings;
  using enum ImageEffect;
  CZR_Image photo = ReadByMagick("rose:");
  // One row gets an alpha that rises by 3 a pixel, so an effect that resets or shifts alpha is
  // noticed.
  for (long x = 0; x < photo.GetWidth(); ++x) photo.GetPixelAddress(x, 3)[3] = std::uint8_t(3 * x);
  // Pattern and matrix show only with ordered dithering and the kernel only with error diffusion,
  // so those rows need another start.
  const Settings ordered{.ditherMethod = DitherMethod::Ordered}, diffused{.halftoneType = Settings::ErrorDiffusion};
  const struct {
    ImageEffect effect;
    Settings start;
    void (*set)(Settings&, int);
    std::vector<int> values;
  } kCases[] = {
      {BlackWhite, {}, Set<&Settings::threshold>, {0, 100, 128, 200}},
      {BlackWhite, {}, Set<&Settings::ditherMethod>, {0, 1, 2, 3, 4}},
      {BlackWhite, ordered, Set<&Settings::matrix>, {0, 1, 2}},
      {Grayscale, {}, Set<&Settings::greyMethod>, {0, 1, 2, 3, 4, 5, 6, 7}},
      {Grayscale, {}, Set<&Settings::levels>, {2, 3, 16, 255}},
      {Grayscale, {.levels = 4}, Set<&Settings::ditherMethod>, {0, 1, 2, 3, 4}},
      {Grayscale, ordered, Set<&Settings::pattern>, {0, 1, 2, 3}},
      {Brightness, {}, Set<&Settings::brightness>, {-100, 0, 1, 100}},
      {Brightness, {}, Set<&Settings::contrast>, {-100, 0, 1, 100}},
      {Halftone, {.matrix = 0}, Set<&Settings::pattern>, {0, 1, 2, 3}},
      {Halftone, {}, Set<&Settings::matrix>, {0, 1, 2}},
      {Halftone, diffused, Set<&Settings::kernel>, {0, 1, 2}},
  };
  for (const auto& row : kCases) {
    // The set is new for each row: results must differ within a row, not between effects.
    std::set<Bytes> seen;
    for (Settings settings = row.start; const int value : row.values) {
      SCOPED_TRACE(testing::Message() << "row " << &row - kCases << ", value " << value);
      row.set(settings, value);
      const CZR_Image result = ZR_ApplyImageEffect(row.effect, settings, photo);
      EXPECT_TRUE(seen.insert(result.GetPixels()).second);
      EXPECT_EQ(result.ExtractAlphaMask(8, nullptr, 255).GetPixels(),
                photo.ExtractAlphaMask(8, nullptr, 255).GetPixels());
    }
  }
}
