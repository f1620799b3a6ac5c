/*
 * Straightens a photographed mat by a perspective transform, and picks out the corner of a mark by
 * its Harris response. Size and corners are checked before the transform is computed, as three
 * corners in line would leave it undefined. An exception from OpenCV becomes an empty result in
 * both functions.
 */
#include "printcut/Rectify.h"

#include "geometry/Lines.h"
#include "printcut/CvImage.h"

namespace {

// Each corner is at least a pixel from the line through its neighbours, and half a degree from straight.
bool IsQuadrilateral(const Corners& at) {
  for (std::size_t i = 0; i < at.size(); ++i) {
    const Point one = at[(i + 1) % 4] - at[i], other = at[(i + 3) % 4] - at[i];
    // The cross product divided by the distance of the neighbours is the corner's height above
    // their line; divided by both lengths it is the sine of the angle.
    const double least = std::max(ZR_Distance(one, other), 0.01 * ZR_Length(one) * ZR_Length(other));
    // Written as a negation, so that a NaN coordinate is refused, too.
    if (!(std::abs(ZR_Cross(one, other)) > least)) return false;
  }
  return true;
}

// OpenCV counts from the middle of a pixel.
std::array<cv::Point2f, 4> ToCenters(const Corners& at) {
  std::array<cv::Point2f, 4> centers;
  std::ranges::transform(at, centers.begin(), [](Point p) { return cv::Point2f(float(p.x - 0.5), float(p.y - 0.5)); });
  return centers;
}

}  // namespace

std::optional<CZR_Image> ZR_ScanCutRectify(const CZR_Image& scan, const Corners& pixels, Point inches) try {
  if (!kScannedMatSides.Contains(inches.x) || !kScannedMatSides.Contains(inches.y)) return std::nullopt;
  if (!IsQuadrilateral(pixels)) return std::nullopt;
  const double width = std::trunc(inches.x * kScanResolution), height = std::trunc(inches.y * kScanResolution);
  // A mat of 8 by 10 inches becomes 576 by 720 pixels.
  const Corners upright{{{0, 0}, {width, 0}, {width, height}, {0, height}}};
  return ZR_Warp(scan, cv::getPerspectiveTransform(ToCenters(pixels), ToCenters(upright)), {int(width), int(height)});
} catch (const cv::Exception&) {
  return std::nullopt;
}

std::optional<Point> FindStrongestCorner(const CZR_Image& picture) try {
  cv::Mat_<float> response;
  cv::cornerHarris(ZR_GreyOf(picture), response, 7, 5, 0.05);
  cv::normalize(response, response, 0, 255, cv::NORM_MINMAX);
  std::optional<Point> strongest;
  // Responses are scaled to 0 to 255 and only those above 200 count; of equal ones, the first by
  // rows wins.
  for (int best = 200, y = 0; y < response.rows; ++y) {
    for (int x = 0; x < response.cols; ++x) {
      if (int(response(y, x)) <= best) continue;
      best = int(response(y, x));
      strongest = Point{double(x), double(y)};
    }
  }
  return strongest;
} catch (const cv::Exception&) {
  return std::nullopt;
}
