#include "trace/VyrnGrabCutState.h"

#include <opencv2/imgproc.hpp>

#include "core/threads/Job.h"
#include "core/threads/Parallel.h"

namespace {

constexpr int kIterations = 5;
// A scan would take many minutes and gigabytes. Its subject is found in a smaller copy, and only the edge in itself.
constexpr double kMostPixels = 200'000;

struct ColorModels {
  cv::Mat background, subject;
};

cv::Mat View(const CZR_Image& image) {
  return {int(image.GetHeight()), int(image.GetWidth()), CV_8UC(int(image.GetBytesPerPixel())),
          const_cast<std::uint8_t*>(image.GetPixels().data())};
}

cv::Size GetWorkingSize(cv::Size picture) {
  const double scale = std::min(std::sqrt(kMostPixels / picture.width / picture.height), 1.0);
  return {int(std::ceil(picture.width * scale)), int(std::ceil(picture.height * scale))};
}

cv::Rect ToWorkingRect(const CZR_Rect& rect, cv::Size picture, cv::Size working) {
  const auto place = [&](long x, long y) {
    return cv::Point(int(x * working.width / picture.width), int(y * working.height / picture.height));
  };
  return {place(rect.left, rect.top), place(rect.right, rect.bottom)};
}

// Copies the user's marks to the labels. These may be of a smaller size, but no mark is too thin to count.
void ApplyMarks(const CZR_Image& marks, cv::Mat labels) {
  for (long y = 0; y < marks.GetHeight(); ++y) {
    const std::uint8_t* const from = marks.GetPixelAddress(0, y);
    std::uint8_t* const to = labels.ptr(int(y * labels.rows / marks.GetHeight()));
    for (long x = 0, width = marks.GetWidth(); x < width; ++x)
      if (from[x]) to[x * labels.cols / width] = from[x] - 1;
  }
}

cv::Mat GetSubject(const cv::Mat& labels) { return (labels == cv::GC_FGD) | (labels == cv::GC_PR_FGD); }

// A call cannot be interrupted, so each makes one iteration. False: cancelled.
bool RunGrabCut(const cv::Mat& colors, cv::Mat labels, cv::Rect around, cv::GrabCutModes start, ColorModels& models,
                CZR_VyrnProgress* progress) {
  for (int i = 0; i < kIterations; ++i) {
    if (progress && progress->IsCancelled()) return false;
    if (progress) progress->SetProgress(i, kIterations);
    cv::grabCut(colors, labels, around, models.background, models.subject, 1, i == 0 ? start : cv::GC_EVAL);
  }
  return true;
}

// Gives labels of the full size, which leave open only the pixels along the subject's edge inside the rectangle.
cv::Mat EnlargeLabels(const cv::Mat& labels, cv::Size size, const cv::Rect& around) {
  cv::Mat subject = GetSubject(labels), edge, unsure = labels.clone(), enlarged;
  cv::morphologyEx(subject, edge, cv::MORPH_GRADIENT, cv::Mat::ones(5, 5, CV_8U));
  unsure.setTo(cv::GC_BGD).setTo(cv::GC_PR_BGD, edge).setTo(cv::GC_FGD, subject).setTo(cv::GC_PR_FGD, subject & edge);
  cv::resize(unsure, enlarged, size, 0, 0, cv::INTER_NEAREST);
  cv::Mat inside(size, CV_8U, cv::GC_BGD);
  enlarged(around).copyTo(inside(around));
  return inside;
}

// Decides about the unsure pixels by the learnt colours, tile by tile.
cv::Mat SettleEdge(const cv::Mat& colors, const cv::Mat& labels, const ColorModels& models,
                   const CZR_VyrnProgress* progress) {
  constexpr int kSide = 128, kOverlap = 8;
  const cv::Rect all({}, labels.size());
  const int columns = (all.width + kSide - 1) / kSide, rows = (all.height + kSide - 1) / kSide;
  cv::Mat settled = labels.clone();
  ZR_RunInParallel(std::size_t(columns * rows), [&](std::size_t i) {
    const cv::Rect tile = cv::Rect(int(i) % columns * kSide, int(i) / columns * kSide, kSide, kSide) & all;
    if (cv::countNonZero(labels(tile) >= cv::GC_PR_BGD) == 0 || (progress && progress->IsCancelled())) return;
    const cv::Rect seen = (tile - cv::Point(kOverlap, kOverlap) + cv::Size(2 * kOverlap, 2 * kOverlap)) & all;
    cv::Mat part = labels(seen).clone(), background = models.background.clone(), subject = models.subject.clone();
    try {
      cv::grabCut(colors(seen), part, {}, background, subject, 1, cv::GC_EVAL_FREEZE_MODEL);
      part(tile - seen.tl()).copyTo(settled(tile));
    } catch (const cv::Exception&) {  // neither model knows these colours: the coarse edge stays
    }
  });
  return settled;
}

}  // namespace

void CZR_VyrnGrabCutState::Mark(const CZR_Image& picture, const CZR_Rect& pixels, bool isSubject) {
  if (m_marks.IsEmpty() && !m_marks.Create(picture.GetWidth(), picture.GetHeight(), 8)) return;
  const cv::Rect rect(int(pixels.left), int(pixels.top), int(pixels.Width()), int(pixels.Height()));
  View(m_marks)(rect).setTo((isSubject ? cv::GC_FGD : cv::GC_BGD) + 1);
}

CZR_Image CZR_VyrnGrabCutState::ExtractForeground(const CZR_Image& picture, const CZR_Rect& around,
                                                  CZR_VyrnProgress* progress) try {
  const cv::Size size = View(picture).size(), working = GetWorkingSize(size);
  const bool startsAnew = m_labels.IsEmpty() || around != m_around;
  CZR_Image labels = startsAnew ? CZR_Image(working.width, working.height, 8) : m_labels;
  CZR_Image result(size.width, size.height, 8);
  if (labels.IsEmpty() || result.IsEmpty()) return {};
  cv::Mat colors, sampled;
  cv::cvtColor(View(picture), colors, cv::COLOR_RGBA2BGR);
  cv::resize(colors, sampled, working, 0, 0, cv::INTER_NEAREST);  // not averaged: the models must know the grain
  cv::Rect rect = ToWorkingRect(around, size, working);
  if (rect.size() == working) --rect.width;  // there must be some background to learn from

  ColorModels models;
  const auto run = [&](cv::GrabCutModes start) {
    return RunGrabCut(sampled, View(labels), rect, start, models, progress);
  };
  if (startsAnew && !run(cv::GC_INIT_WITH_RECT)) return {};
  ApplyMarks(m_marks, View(labels));
  if ((!m_marks.IsEmpty() || !startsAnew) && !run(cv::GC_INIT_WITH_MASK)) return {};

  cv::Mat found = View(labels);
  if (working != size) {
    found = EnlargeLabels(found, size, ToWorkingRect(around, size, size));
    ApplyMarks(m_marks, found);
    found = SettleEdge(colors, found, models, progress);
    if (progress && progress->IsCancelled()) return {};
  }
  cv::bitwise_not(GetSubject(found), View(result));
  m_labels = std::move(labels);
  m_around = around;
  return result;
} catch (const cv::Exception&) {
  return {};
}
