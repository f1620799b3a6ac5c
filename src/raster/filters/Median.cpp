/*
 * Runs OpenCV's median on the images' own memory, through matrices that copy no pixels;
 * ZR_MedianInside then overwrites the border with results from the nearest full square.
 */
#include "raster/filters/Median.h"

#include <algorithm>
#include <opencv2/imgproc.hpp>

static cv::Mat AsMatrix(const CZR_Image& image) {
  return {static_cast<int>(image.GetHeight()), static_cast<int>(image.GetWidth()),
          CV_8UC(static_cast<int>(image.GetBytesPerPixel())), const_cast<std::uint8_t*>(image.GetPixelAddress(0, 0))};
}

CZR_Image ZR_Median(const CZR_Image& image, int radius) {
  constexpr int kWidest = 127;  // OpenCV counts a square's pixels in 16 bits
  CZR_Image result = image;
  if (image.IsEmpty() || radius < 1) return result;
  try {
    // The result starts as a copy, so it already has the size and type with which OpenCV writes
    // into it instead of allocating.
    cv::medianBlur(AsMatrix(image), AsMatrix(result), 2 * std::min(radius, kWidest) + 1);
  } catch (const cv::Exception&) {  // no memory
    return image;
  }
  return result;
}

CZR_Image ZR_MedianInside(const CZR_Image& image, int strength) {
  // Rounds up: 20 gives 2, 21 gives 3, and 0 still gives 1.
  const int radius = std::max(1, (strength + 9) / 10);
  const long right = image.GetWidth() - 1 - radius, bottom = image.GetHeight() - 1 - radius;
  if (right < radius || bottom < radius) return image;
  CZR_Image result = ZR_Median(image, radius);
  for (long y = 0; y < image.GetHeight(); ++y)
    for (long x = 0; x < image.GetWidth(); ++x) {
      // The pixels copied from lie inside and are never overwritten, so the order does not matter.
      const long fromX = std::clamp<long>(x, radius, right), fromY = std::clamp<long>(y, radius, bottom);
      if (fromX != x || fromY != y)
        std::copy_n(result.GetPixelAddress(fromX, fromY), image.GetBytesPerPixel(), result.GetPixelAddress(x, y));
    }
  return result;
}
