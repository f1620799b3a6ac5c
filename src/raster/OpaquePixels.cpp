/*
 * Measures what pictures cover, in two ways. ZR_GetOpaqueExtremes paints a picture on a small
 * surface, scans its rows for visible pixels and maps their corners through the image matrix.
 * ZR_IncludeOpaquePictures reads no pixels: it adds the whole bounds of pictures without holes.
 */
#include "raster/OpaquePixels.h"

#include <cmath>

#include "document/objects/TreeDrawing.h"
#include "draw/DrawContext.h"
#include "raster/VyrnObjectImage.h"

std::vector<Point> ZR_GetOpaqueExtremes(const CZR_VyrnObjectImage& image) {
  constexpr double kMostPixels = 512;        // along a side
  constexpr std::uint32_t kLeastAlpha = 16;  // of 255: less is not seen
  const Picture& picture = *image.GetPicture();
  const Point size{double(picture.GetWidth()), double(picture.GetHeight())};
  // Shrinks but never enlarges: 2048 x 1024 gives a scale of 0.25, a surface of 512 x 256 and a
  // pixel of 4 x 4. The least side of 1 keeps a very thin picture from losing all its rows.
  const double scale = std::min(1., kMostPixels / std::max(size.x, size.y));
  const auto width = std::max(std::lround(size.x * scale), 1L), height = std::max(std::lround(size.y * scale), 1L);
  const Point pixel{size.x / double(width), size.y / double(height)};
  CZR_DrawContext small;
  if (!small.CreateSurface(width, height, SurfaceKind::Argb)) return {};
  picture.Paint(small, CZR_Matrix::Scaling(1 / pixel.x, 1 / pixel.y));
  small.Flush();

  std::vector<Point> corners;
  for (long y = 0; y < height; ++y) {
    const auto* const row = reinterpret_cast<const std::uint32_t*>(small.GetPixelData() + y * small.GetStride());
    const auto isOpaque = [](std::uint32_t each) { return each >> 24 >= kLeastAlpha; };
    const auto* const first = std::find_if(row, row + width, isOpaque);
    if (first == row + width) continue;
    const auto* last = row + width;
    while (!isOpaque(last[-1])) --last;
    for (const auto* const x : {first, last}) {
      for (const long side : {y, y + 1}) corners.push_back({double(x - row) * pixel.x, double(side) * pixel.y});
    }
  }
  for (Point& at : corners) at = image.GetImageMatrix().TransformPoint(at);
  return corners;
}

void ZR_IncludeOpaquePictures(CZR_DoubleRect& box, const CZR_VyrnObject& object) {
  object.Walk([&box](const CZR_VyrnObject& each) {
    if (!each.IsVisible() || ZR_IsClipping(each)) return false;
    const CZR_VyrnObjectImage* const image = ZR_AsImage(each);
    if (image && !image->IsMissing() && !image->GetPicture()->HasHoles()) box.Include(each.GetBounds());
    return true;
  });
}
