/*
 * Builds an lcms2 transform from a file's own profile to sRGB once, when the object is made, and
 * runs it over the pixels that Convert gets. Without a transform, Convert falls back to arithmetic
 * by the kind of pixel, so three bytes a pixel come out either way.
 */
#include "raster/codecs/ColorProfileTransform.h"

#include <lcms2.h>

#include <algorithm>

static cmsHTRANSFORM MakeTransform(PixelKind kind, std::span<const std::uint8_t> profile) {
  using Profile = std::unique_ptr<void, decltype(&cmsCloseProfile)>;
  if (profile.empty()) return nullptr;
  const Profile from(cmsOpenProfileFromMem(profile.data(), cmsUInt32Number(profile.size())), cmsCloseProfile);
  const Profile to(cmsCreate_sRGBProfile(), cmsCloseProfile);
  if (!from || !to) return nullptr;
  const cmsUInt32Number format = kind == PixelKind::Grey  ? TYPE_GRAY_8
                                 : kind == PixelKind::Rgb ? TYPE_RGB_8
                                                          : TYPE_CMYK_8;
  // Null as well if the profile's colour space does not fit the format, such as an RGB profile for
  // Cmyk.
  return cmsCreateTransform(from.get(), format, to.get(), TYPE_RGB_8, INTENT_PERCEPTUAL, 0);
}

CZR_ColorProfileTransform::CZR_ColorProfileTransform(PixelKind kind, std::span<const std::uint8_t> profile)
    : m_kind(kind), m_transform(MakeTransform(kind, profile), cmsDeleteTransform) {}

void CZR_ColorProfileTransform::Convert(const std::uint8_t* pixels, std::uint8_t* rgb, std::size_t count) const {
  if (m_transform) return cmsDoTransform(m_transform.get(), pixels, rgb, static_cast<cmsUInt32Number>(count));
  for (std::size_t i = 0; i < count; ++i, rgb += 3) {
    if (m_kind == PixelKind::Grey) {
      std::fill_n(rgb, 3, pixels[i]);
    } else if (m_kind == PixelKind::Rgb) {
      std::copy_n(pixels + 3 * i, 3, rgb);
    } else {
      const std::uint8_t* const inks = pixels + 4 * i;
      // Ink 200 with black 100 would give -45, which as a byte would wrap to 211, so it stops at
      // 0.
      for (int k = 0; k < 3; ++k) rgb[k] = static_cast<std::uint8_t>(std::max(0, 255 - inks[k] - inks[3]));
    }
  }
}
