// What is seen of a picture. Many threads paint one at once: each wraps the shared pixels in a surface of its own.
#include <cairo.h>

#include <algorithm>
#include <cmath>
#include <cstring>

#include "core/LargePages.h"
#include "core/threads/Parallel.h"
#include "draw/DrawContext.h"
#include "geometry/Matrix.h"
#include "raster/Picture.h"

namespace {

constexpr long kCairosLongest = 32766;  // pixels
// A picture of more than so many inches keeps no more than so many pixels on a side for the screen.
constexpr long kHugeInches = 20, kHugeLongest = 2880;
constexpr cairo_user_data_key_t kDecodedKey{};

void ForEachRow(long width, long height, const std::function<void(long y)>& work) {
  const long together = std::max(1L, (1L << 18) / width);
  ZR_RunInParallel(static_cast<std::size_t>((height + together - 1) / together), [&](std::size_t task) {
    const long first = static_cast<long>(task) * together;
    for (long y = first; y < std::min(height, first + together); ++y) work(y);
  });
}

std::uint32_t MeanOf(std::uint32_t a, std::uint32_t b, std::uint32_t c, std::uint32_t d) {
  constexpr std::uint32_t kEven = 0x00FF00FF;  // two channels at once; 0x20002 rounds both
  const auto mean = [&](int shift) {
    return ((a >> shift & kEven) + (b >> shift & kEven) + (c >> shift & kEven) + (d >> shift & kEven) + 0x20002) >> 2 &
           kEven;
  };
  return mean(0) | mean(8) << 8;
}

bool IsPrintersPage(cairo_t* cairo) {
  return cairo_surface_get_type(cairo_get_target(cairo)) == CAIRO_SURFACE_TYPE_PDF;
}

// A printer's page holds the pixels of one name once, however often they are painted.
void NameForPage(cairo_surface_t* pixels, const std::string& name) {
  auto* const kept = reinterpret_cast<unsigned char*>(strdup(name.c_str()));
  if (!kept || cairo_surface_set_mime_data(pixels, CAIRO_MIME_TYPE_UNIQUE_ID, kept, name.size(), free, kept))
    free(kept);
}

// How many of the target's pixels one of the picture covers, along the side where they are most.
double ScaleOn(cairo_t* cairo, const CZR_Matrix& fromPixels) {
  constexpr double kPrintedPixels = 600.0 / 72;  // in a point: no printer shows more of a picture
  double deviceScale = kPrintedPixels, unused = 1;
  if (!IsPrintersPage(cairo)) cairo_surface_get_device_scale(cairo_get_target(cairo), &deviceScale, &unused);
  cairo_matrix_t user;
  cairo_get_matrix(cairo, &user);
  const auto length = [&](Point side) {
    side = fromPixels.TransformVector(side);
    cairo_matrix_transform_distance(&user, &side.x, &side.y);
    return std::hypot(side.x, side.y);
  };
  return deviceScale * std::max(length({1, 0}), length({0, 1}));
}

// Whether a picture is squashed so much that nothing is seen of it. Cairo must not paint it: where one pixel of the
// target covers more of the picture's pixels than 16 bits can tell, cairo fails, and paints nothing any more.
bool IsTooFlat(cairo_t* cairo) {
  constexpr double kMostInOne = 10'000;
  cairo_matrix_t toPixels;
  cairo_get_matrix(cairo, &toPixels);
  const bool isFlat = cairo_matrix_invert(&toPixels) != CAIRO_STATUS_SUCCESS;
  const auto& [xx, yx, xy, yy, x0, y0] = toPixels;
  return isFlat || !(std::max({std::abs(xx), std::abs(yx), std::abs(xy), std::abs(yy)}) < kMostInOne);
}

// Whether cairo would fail with a picture that is less flat. That depends on where it lies and on how large the target
// is, so it is tried on another surface.
bool WouldCairoGiveUp(cairo_t* cairo, cairo_pattern_t* pattern, double width, double height) {
  constexpr double kSquashed = 16;       // cairo never fails while a pixel of the target covers fewer of the picture's
  constexpr double kMostInRow = 32'767;  // nor while a whole row of the target does
  cairo_surface_t* const target = cairo_get_group_target(cairo);
  if (cairo_surface_get_type(target) != CAIRO_SURFACE_TYPE_IMAGE) return false;
  const int right = cairo_image_surface_get_width(target), bottom = cairo_image_surface_get_height(target);
  cairo_matrix_t matrix, toPixels;
  cairo_get_matrix(cairo, &matrix);
  toPixels = matrix;
  cairo_matrix_invert(&toPixels);
  const auto& [xx, yx, xy, yy, x0, y0] = toPixels;
  const double most = std::max({std::abs(xx), std::abs(yx), std::abs(xy), std::abs(yy)});
  if (most < kSquashed || most * std::max(right, bottom) < kMostInRow) return false;

  cairo_surface_t* const surface = cairo_image_surface_create(CAIRO_FORMAT_A8, right, bottom);
  double x = 1, y = 1;
  cairo_surface_get_device_scale(target, &x, &y);
  cairo_surface_set_device_scale(surface, x, y);
  cairo_surface_get_device_offset(target, &x, &y);
  cairo_surface_set_device_offset(surface, x, y);
  cairo_t* const trial = cairo_create(surface);
  cairo_set_matrix(trial, &matrix);
  cairo_rectangle(trial, 0, 0, width, height);
  cairo_clip(trial);
  cairo_set_source(trial, pattern);
  cairo_paint(trial);
  const bool hasGivenUp = cairo_status(trial) != CAIRO_STATUS_SUCCESS;
  cairo_destroy(trial);
  cairo_surface_destroy(surface);
  return hasGivenUp;
}

}  // namespace

Picture::Level Picture::Level::Make(long width, long height) {
  const auto count = static_cast<std::size_t>(width * height);
  Level level{width, height, std::make_unique_for_overwrite<std::uint32_t[]>(count)};
  ZR_UseLargePages(level.pixels.get(), count * sizeof(std::uint32_t));
  return level;
}

Picture::Level Picture::Level::From(const CZR_Image& image) {
  Level level = Make(image.GetWidth(), image.GetHeight());
  const long step = image.GetBytesPerPixel();
  const long apart = step == 1 ? 0 : 1;  // from channel to channel: a grey is all three
  const bool isPremultiplied = image.IsPremultiplied();
  ForEachRow(level.width, level.height, [&](long y) {
    const std::uint8_t* from = image.GetPixelAddress(0, y);
    for (std::uint32_t& to : std::span(&level.pixels[y * level.width], static_cast<std::size_t>(level.width))) {
      const std::uint32_t alpha = step == 4 ? from[3] : 255;
      const auto color = [&](long i) -> std::uint32_t {
        return alpha == 255 || isPremultiplied ? from[i * apart] : (from[i] * alpha + 127) / 255;
      };
      to = alpha << 24 | color(0) << 16 | color(1) << 8 | color(2);
      from += step;
    }
  });
  return level;
}

Picture::Level Picture::Level::Halved() const {
  Level half = Make((width + 1) / 2, (height + 1) / 2);
  ForEachRow(half.width, half.height, [&](long y) {
    const std::uint32_t *upper = &pixels[2 * y * width], *lower = &pixels[std::min(2 * y + 1, height - 1) * width];
    for (long x = 0; x < half.width; ++x) {
      const long right = std::min(2 * x + 1, width - 1);
      half.pixels[y * half.width + x] = MeanOf(upper[2 * x], upper[right], lower[2 * x], lower[right]);
    }
  });
  return half;
}

Picture::Picture(const CZR_Image& image)
    : m_width(image.GetWidth()),
      m_height(image.GetHeight()),
      m_resolution{image.m_nDpiX > 0 ? image.m_nDpiX : 72, image.m_nDpiY > 0 ? image.m_nDpiY : 72},
      m_isOpaque(image.GetBitsPerPixel() != 32) {
  const bool isHuge = m_width > kHugeInches * m_resolution.x || m_height > kHugeInches * m_resolution.y;
  const auto longest = [](const Level& level) { return std::max(level.width, level.height); };
  Level first = Level::From(image);
  while (longest(first) > (isHuge ? kHugeLongest : kCairosLongest)) first = first.Halved();
  m_levels.push_back(std::move(first));
  while (longest(m_levels.back()) > 1) m_levels.push_back(m_levels.back().Halved());
}

void Picture::Paint(CZR_DrawContext& context, const CZR_Matrix& fromPixels, const PicturePaint& how) const {
  const double scale = ScaleOn(context.GetCairo(), fromPixels);
  if (!std::isnormal(scale) || !std::isnormal(fromPixels.GetDeterminant())) return;  // cairo would give up for good
  const double wanted = std::min(scale, 1.0) * static_cast<double>(std::max(m_width, m_height));
  const auto isEnough = [wanted](long width, long height) {
    return static_cast<double>(std::max(width, height)) >= wanted;
  };
  // The smallest copy that has enough pixels, or else the largest.
  const Level* best = &m_levels.front();
  for (const Level& level : m_levels)
    if (isEnough(level.width, level.height)) best = &level;
  if (!how.fullResolution || isEnough(best->width, best->height)) return PaintLevel(*best, context, fromPixels, how);

  Level once;  // if nobody keeps what is read from the file, see Decoded
  auto* const decoded = static_cast<Decoded*>(cairo_get_user_data(context.GetCairo(), &kDecodedKey));
  Level& level = decoded ? decoded->m_levels[this] : once;
  if (!isEnough(level.width, level.height)) {
    const std::optional<CZR_Image> whole = Decode();
    if (!whole) return PaintLevel(*best, context, fromPixels, how);
    level = Level::From(*whole);
    while (std::max(level.width, level.height) > kCairosLongest || isEnough(level.width / 2, level.height / 2))
      level = level.Halved();
  }
  PaintLevel(level, context, fromPixels, how);
}

void Picture::Decoded::Serve(CZR_DrawContext& context) {
  cairo_set_user_data(context.GetCairo(), &kDecodedKey, this, nullptr);
}

bool Picture::HasHoles() const {
  const Level& level = m_levels.front();
  const std::span pixels(level.pixels.get(), std::size_t(level.width * level.height));
  return !m_isOpaque && std::ranges::any_of(pixels, [](std::uint32_t pixel) { return pixel >> 24 != 255; });
}

void Picture::PaintLevel(const Level& level, CZR_DrawContext& context, const CZR_Matrix& fromPixels,
                         const PicturePaint& how) const {
  const auto width = static_cast<int>(level.width), height = static_cast<int>(level.height);
  cairo_t* const cairo = context.GetCairo();
  cairo_surface_t* const surface = cairo_image_surface_create_for_data(
      reinterpret_cast<unsigned char*>(level.pixels.get()), m_isOpaque ? CAIRO_FORMAT_RGB24 : CAIRO_FORMAT_ARGB32,
      width, height, width * 4);
  const DrawPattern pattern(cairo_pattern_create_for_surface(surface));
  if (!IsPrintersPage(cairo)) {
    // Or the picture's edges fade when it grows. Not on a printer's page, a PDF: cairo would write the pixels of a
    // padded picture again each time it is painted.
    cairo_pattern_set_extend(pattern.get(), CAIRO_EXTEND_PAD);
  } else if (!m_file.IsEmpty()) {
    NameForPage(surface, ZR_FormatText("%d %d %s", width, height, m_file.GetPath()));
  }
  cairo_pattern_set_filter(pattern.get(), how.fullResolution ? CAIRO_FILTER_GOOD : CAIRO_FILTER_BILINEAR);
  context.Save();
  context.Transform(fromPixels);
  context.Scale(static_cast<double>(m_width) / width, static_cast<double>(m_height) / height);
  context.ClipRect(0, 0, width, height);
  const bool isSeen =
      IsPrintersPage(cairo) || !(IsTooFlat(cairo) || WouldCairoGiveUp(cairo, pattern.get(), width, height));
  if (isSeen) {
    cairo_set_source(cairo, pattern.get());
    cairo_paint_with_alpha(cairo, how.opacity);
  }
  context.Restore();
  cairo_surface_finish(surface);  // a target that paints later takes its own copy now
  cairo_surface_destroy(surface);
}
