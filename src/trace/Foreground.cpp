#include "trace/Foreground.h"

#include <opencv2/imgproc.hpp>

#include "core/threads/Job.h"

namespace {

constexpr int kIterations = 5;

cv::Mat View(const CZR_Image& image) {
  return {int(image.GetHeight()), int(image.GetWidth()), CV_8UC(int(image.GetBytesPerPixel())),
          const_cast<std::uint8_t*>(image.GetPixels().data())};
}

cv::Rect ToRect(const CZR_Rect& rect) { return {int(rect.left), int(rect.top), int(rect.Width()), int(rect.Height())}; }

// A call cannot be interrupted, so each makes one iteration. False: cancelled.
bool RunGrabCut(const cv::Mat& colors, cv::Mat labels, cv::Rect around, cv::GrabCutModes start,
                CZR_VyrnProgress* progress) {
  cv::Mat backgroundModel, subjectModel;
  for (int i = 0; i < kIterations; ++i) {
    if (progress && progress->IsCancelled()) return false;
    if (progress) progress->SetProgress(i, kIterations);
    cv::grabCut(colors, labels, around, backgroundModel, subjectModel, 1, i == 0 ? start : cv::GC_EVAL);
  }
  return true;
}

}  // namespace

void CZR_VyrnGrabCutState::Mark(const CZR_Image& picture, const CZR_Rect& pixels, bool isSubject) {
  if (m_marks.IsEmpty() && !m_marks.Create(picture.GetWidth(), picture.GetHeight(), 8)) return;
  View(m_marks)(ToRect(pixels)).setTo((isSubject ? cv::GC_FGD : cv::GC_BGD) + 1);
}

CZR_Image CZR_VyrnGrabCutState::ExtractForeground(const CZR_Image& picture, const CZR_Rect& around,
                                                  CZR_VyrnProgress* progress) try {
  const bool startsAnew = m_labels.IsEmpty() || around != m_around, hasMarks = !m_marks.IsEmpty();
  CZR_Image labels = startsAnew ? CZR_Image(picture.GetWidth(), picture.GetHeight(), 8) : m_labels;
  CZR_Image subject(picture.GetWidth(), picture.GetHeight(), 8);
  if (labels.IsEmpty() || subject.IsEmpty()) return {};
  cv::Mat colors;
  cv::cvtColor(View(picture), colors, cv::COLOR_RGBA2BGR);
  cv::Rect rect = ToRect(around);
  if (around == picture.GetRect()) --rect.width;  // there must be some background to learn from

  if (startsAnew && !RunGrabCut(colors, View(labels), rect, cv::GC_INIT_WITH_RECT, progress)) return {};
  if (hasMarks) cv::subtract(View(m_marks), 1, View(labels), View(m_marks));
  if ((hasMarks || !startsAnew) && !RunGrabCut(colors, View(labels), rect, cv::GC_INIT_WITH_MASK, progress)) return {};

  std::ranges::transform(labels.GetPixels(), subject.GetPixelAddress(0, 0),
                         [](int label) { return label == cv::GC_FGD || label == cv::GC_PR_FGD ? 0 : 255; });
  m_labels = std::move(labels);
  m_around = around;
  return subject;
} catch (const cv::Exception&) {
  return {};
}
