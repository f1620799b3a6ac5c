#include "printcut/SheetAnalysis.h"

#include "printcut/CvImage.h"

namespace {

using Quad = std::array<cv::Point2f, 4>;  // clockwise from the top left
using Marks = std::vector<cv::Point2f>;
using Contour = std::vector<cv::Point>;

constexpr int kWorkingRows = 1500, kDetectionRows = 500;

// The outer marks span the frame, in which a millimetre has this many pixels.
constexpr float kMm = 72 / 25.4f;
const cv::Size2f kFrame{307 * kMm, 372 * kMm};
// Where the corners that are printed in the frame are looked for, and the middle of them.
const cv::Rect kWindows[] = {{14, 144, 73, 73}, {792, 144, 73, 73}, {792, 918, 73, 73}, {14, 918, 73, 73}};
const cv::Point2f kMiddle{439, 567};

cv::Mat Rectifying(const Quad& from, cv::Size2f to) {
  return cv::getPerspectiveTransform(from, Quad{{{0, 0}, {to.width, 0}, {to.width, to.height}, {0, to.height}}});
}

cv::Mat Shrunk(const cv::Mat& image, int rows) {
  cv::Mat shrunk;
  cv::resize(image, shrunk, {int(image.cols * double(rows) / image.rows + 0.5), rows});
  return shrunk;
}

std::vector<Contour> FindContours(const cv::Mat& image) {
  std::vector<Contour> contours;
  cv::findContours(image, contours, cv::RETR_LIST, cv::CHAIN_APPROX_SIMPLE);
  return contours;
}

Contour Simplified(const Contour& contour, double share) {
  Contour simple;
  cv::approxPolyDP(contour, simple, share * cv::arcLength(contour, true), true);
  return simple;
}

// The largest outline with four corners.
std::optional<Quad> FindPage(const cv::Mat& working) {
  constexpr double kFaint = 30, kClear = 50;  // steps of grey: a faint edge counts where it goes on from a clear one
  constexpr double kSpeck = 10;               // pixels of area
  cv::Mat edges;
  cv::GaussianBlur(Shrunk(working, kDetectionRows), edges, {5, 5}, 0);
  cv::Canny(edges.clone(), edges, kFaint, kClear);
  Contour best;
  for (double largest = 0; const Contour& contour : FindContours(edges)) {
    const double area = cv::contourArea(contour);
    if (area < kSpeck || area <= largest) continue;
    if (Contour simple = Simplified(contour, 0.02); simple.size() == 4) {
      best = std::move(simple);
      largest = area;
    }
  }
  if (best.empty()) return std::nullopt;
  const auto farthest = [&](cv::Point toward) {
    const cv::Point corner = *std::ranges::max_element(best, {}, [&](cv::Point at) { return at.dot(toward); });
    return cv::Point2f(corner) * (float(working.rows) / kDetectionRows);
  };
  return Quad{farthest({-1, -1}), farthest({1, -1}), farthest({1, 1}), farthest({-1, 1})};
}

// The middles of dark blots with four corners.
Marks FindMarks(const cv::Mat& page) {
  Marks marks;
  for (const Contour& contour : FindContours(page <= 128)) {
    if (cv::contourArea(contour) < 20) continue;
    if (const Contour simple = Simplified(contour, 0.1); simple.size() != 4 || !cv::isContourConvex(simple)) continue;
    const cv::Moments moments = cv::moments(contour);
    marks.emplace_back(moments.m10 / moments.m00, moments.m01 / moments.m00);
  }
  return marks;
}

enum class Edge { Left, Right, Top, Bottom };

// The marks along one edge that are in line with the first of them, in order.
Marks AlongEdge(Marks marks, const cv::Mat& page, Edge edge) {
  const bool isColumn = edge == Edge::Left || edge == Edge::Right, isFar = edge == Edge::Right || edge == Edge::Bottom;
  constexpr float kBand = 100;  // pixels; on a small page, a mark in both bands belongs to the near edge
  const auto across = [&](cv::Point2f at) { return isColumn ? at.x : at.y; };
  const auto extent = float(isColumn ? page.cols : page.rows);
  std::erase_if(marks, [&](cv::Point2f at) {
    return isFar ? across(at) < kBand || across(at) <= extent - kBand : across(at) >= kBand;
  });
  if (marks.empty()) return marks;
  std::ranges::sort(marks, {}, [&](cv::Point2f at) { return isColumn ? at.y : at.x; });
  const float slack = isColumn ? 15 : 10;  // pixels
  std::erase_if(marks, [&, line = across(marks[0])](cv::Point2f at) { return std::abs(across(at) - line) >= slack; });
  return marks;
}

// The marks in the corners of the frame. The sheet has three along each edge, and one more at the top, which may lie in
// the band of the left edge, too.
std::optional<Quad> FindCornerMarks(const cv::Mat& page) {
  const Marks marks = FindMarks(page);
  const Marks left = AlongEdge(marks, page, Edge::Left), right = AlongEdge(marks, page, Edge::Right);
  const Marks top = AlongEdge(marks, page, Edge::Top), bottom = AlongEdge(marks, page, Edge::Bottom);
  if (left.size() < 3 || left.size() > 4 || right.size() != 3 || top.size() != 4 || bottom.size() != 3) return {};
  return Quad{left[0], right[0], right[2], bottom[0]};
}

// What lies 10 mm inside the corners that are printed in the frame.
std::optional<cv::Rect> FindCrop(const cv::Mat& frame) {
  cv::Mat mask = cv::Mat::zeros(frame.size(), CV_8UC1);
  for (const cv::Rect& window : kWindows) mask(window) = 255;
  Marks found;
  cv::goodFeaturesToTrack(frame, found, 40, 0.1, 5 * kMm, mask);
  Quad corners{kMiddle, kMiddle, kMiddle, kMiddle};
  for (std::size_t i = 1; i < corners.size(); ++i) {  // the top left corner is not needed
    for (const cv::Point2f at : found) {
      if (kWindows[i].contains(at) && cv::norm(at - kMiddle) > cv::norm(corners[i] - kMiddle)) corners[i] = at;
    }
    if (corners[i] == kMiddle) return std::nullopt;
  }
  const cv::Point2f from{corners[3].x, corners[1].y}, size = corners[2] - from;
  return cv::Rect(int(from.x + 10 * kMm), int(from.y + 10 * kMm), int(size.x - 20 * kMm), int(size.y - 20 * kMm));
}

}  // namespace

std::optional<CZR_Image> ZR_AnalyzeSheet(const CZR_Image& scan) try {
  cv::Mat working = ZR_GreyOf(scan);
  const double shrinking = std::min(1., double(kWorkingRows) / working.rows);
  if (shrinking < 1) working = Shrunk(working, kWorkingRows);
  const std::optional<Quad> outline = FindPage(working);
  if (!outline) return std::nullopt;

  const auto side = [&](std::size_t from, std::size_t to) {
    return float(cv::norm((*outline)[from] - (*outline)[to]));
  };
  const cv::Size2f size{std::max(side(0, 1), side(3, 2)), std::max(side(0, 3), side(1, 2))};
  const cv::Mat toPage = Rectifying(*outline, size);
  cv::Mat page, frame;
  cv::warpPerspective(working, page, toPage, {int(size.width), int(size.height)});
  const std::optional<Quad> marks = FindCornerMarks(page);
  if (!marks) return std::nullopt;

  const cv::Mat toFrame = Rectifying(*marks, kFrame);
  cv::warpPerspective(page, frame, toFrame, {int(kFrame.width), int(kFrame.height)});
  const std::optional<cv::Rect> crop = FindCrop(frame);
  if (!crop) return std::nullopt;

  // The picture is straightened in one step, from all its pixels.
  const cv::Mat toWorking(cv::Matx33d(shrinking, 0, 0, 0, shrinking, 0, 0, 0, 1));
  const cv::Mat toCrop(cv::Matx33d(1, 0, -crop->x, 0, 1, -crop->y, 0, 0, 1));
  return ZR_Warp(scan, toCrop * toFrame * toPage * toWorking, crop->size());
} catch (const cv::Exception&) {
  return std::nullopt;
}
