#include "trace/TraceRun.h"

#include <cmath>

#include "core/threads/Job.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObject.h"
#include "geometry/PageUnits.h"
#include "pathops/DoubleLines.h"
#include "pathops/Offset.h"
#include "pathops/PlainShapes.h"
#include "raster/filters/Blur.h"
#include "raster/filters/Median.h"
#include "raster/filters/SoftEdges.h"
#include "raster/filters/Tone.h"
#include "trace/ColorLayers.h"
#include "trace/TracedShape.h"

namespace Text {
constexpr TextId kPreparing{17000}, kTracing{17001};
}  // namespace Text

namespace {

constexpr long kMostPixelsWithoutJob = 10'000'000;

// Too little memory is a failure like any other.
TraceRun::End RunStep(TextId title, const std::function<bool(CZR_VyrnProgress*)>& step, bool asJob = true) try {
  using End = TraceRun::End;
  if (!asJob) return step(nullptr) ? End::Done : End::Nothing;
  const JobEnd end = ZR_RunJob(CZR_String(title), [&](CZR_VyrnProgress& progress) { return step(&progress); });
  return end == JobEnd::Done ? End::Done : end == JobEnd::Cancelled ? End::Cancelled : End::Nothing;
} catch (const std::bad_alloc&) {
  return TraceRun::End::Nothing;
}

CZR_Rect Rescaled(const CZR_Rect& rect, const CZR_Rect& from, const CZR_Rect& to) {
  const auto x = [&](long value) { return std::lround(double(value) * to.right / from.right); };
  const auto y = [&](long value) { return std::lround(double(value) * to.bottom / from.bottom); };
  return {x(rect.left), y(rect.top), x(rect.right), y(rect.bottom)};
}

// A byte a pixel, with a palette; 255 is what is not opaque.
CZR_Image QuantizeToIndices(const CZR_Image& picture, int colors, const CZR_VyrnProgress* progress) {
  CZR_PaletteIndexMap map = ZR_QuantizeImage(picture, colors, true, progress);
  ZR_SettleSoftEdges(picture, map, progress);
  CZR_Image indices(picture.GetWidth(), picture.GetHeight(), 8);
  if (indices.IsEmpty() || map.palette.empty()) return {};
  std::ranges::copy(map.indices, indices.GetPixelAddress(0, 0));
  indices.SetPalette(std::move(map.palette));
  indices.SetHasAlpha(picture.HasAlpha());
  return indices;
}

}  // namespace

void TraceRun::SetSource(TraceSource source) {
  m_source = std::move(source);
  const CZR_Image& image = m_source.image;
  m_percent = 100;
  m_resampled = m_bitmap = {};
  m_crop = image.GetRect();
  m_foreground = {};
  MarkDirty();
  if (!image.HasAlpha()) m_settings.m_bUseAlpha = false;
  m_settings.m_nMatchColor = image.GetPixel(image.GetWidth() / 2, image.GetHeight() / 2).value_or(0) & 0xFFFFFF;
  m_settings.SetThresholdLevel(ZR_FindThreshold(image));
  m_settings.EnableAllColors();
}

void TraceRun::SetCrop(const CZR_Rect& crop) {
  if (std::exchange(m_crop, crop) != crop && m_settings.m_nMode == TraceMode::Foreground) MarkDirty();
}

CZR_Rect TraceRun::ToSourcePixels(const CZR_Rect& pixels) const {
  const CZR_Rect from = GetPicture().GetRect(), to = m_source.image.GetRect();
  return {pixels.left * to.right / from.right, pixels.top * to.bottom / from.bottom,
          (pixels.right * to.right + from.right - 1) / from.right,
          (pixels.bottom * to.bottom + from.bottom - 1) / from.bottom};
}

TraceRun::Recipe TraceRun::GetRecipe() const {
  const CZR_VyrnTraceSettings& s = m_settings;
  const bool byLevel = s.m_nMode == TraceMode::Monochrome || s.m_nMode == TraceMode::Hull;
  return {.mode = s.m_nMode,
          .level = s.GetModeValue(),
          .color = s.m_nMatchColor,
          .percent = s.m_nSamplingPercent,
          .highPass = s.m_bHighPass ? std::optional(s.m_nHighPassRadius) : std::nullopt,
          .lowPass = s.m_bLowPass ? std::optional(s.m_nLowPassRadius) : std::nullopt,
          .byAlpha = byLevel && s.m_bUseAlpha,
          .median = s.m_bDespeckleMedian};
}

bool TraceRun::NeedsWorker() const {
  const double factor = m_settings.m_nSamplingPercent / 100.0;
  return m_source.image.GetWidth() * factor * m_source.image.GetHeight() * factor > kMostPixelsWithoutJob ||
         m_settings.m_nMode == TraceMode::ColorLayers || m_settings.m_nMode == TraceMode::Foreground;
}

// Filters the picture as the settings say, and divides it into ink and paper, or into the colors of the layers.
CZR_Image TraceRun::MakeBitmap(const CZR_Image& picture, const Recipe& recipe, const CZR_VyrnProgress* progress) {
  const int level = int(recipe.level);
  if (recipe.byAlpha) return picture.ExtractAlphaMask(8, nullptr, level);
  CZR_Image filtered;
  if (recipe.lowPass) filtered = ZR_GaussianBlur(picture, double(*recipe.lowPass));
  if (recipe.highPass) {
    const CZR_Image greys = ZR_Grayscale(recipe.lowPass ? filtered : picture);
    filtered = ZR_WithAlphaOf(picture, ZR_HighPass(greys, double(*recipe.highPass)));
    filtered.AddAlpha();  // makes four bytes a pixel of one: what follows reads red, green and blue
  }
  const CZR_Image& input = recipe.lowPass || recipe.highPass ? filtered : picture;
  CZR_Image bitmap = recipe.mode == TraceMode::ColorLayers   ? QuantizeToIndices(input, level, progress)
                     : recipe.mode == TraceMode::SingleColor ? ZR_ClosestColor(input, recipe.color, level)
                                                             : ZR_BlackWhite(input, level);
  if (!recipe.median || bitmap.IsEmpty()) return bitmap;
  CZR_Image smoothed = ZR_Median(bitmap);  // the median of a picture with a palette gives only colors that there are
  smoothed.SetPalette(bitmap.GetPalette());
  smoothed.SetHasAlpha(bitmap.HasAlpha());
  return smoothed;
}

TraceRun::End TraceRun::PrepareBitmap() {
  if (!HasSource()) return End::Nothing;
  if (!IsDirty()) return End::Done;
  const Recipe recipe = GetRecipe();
  const CZR_Image& source = m_source.image;
  const CZR_Rect size{0, 0, source.GetWidth() * recipe.percent / 100, source.GetHeight() * recipe.percent / 100};
  const bool resamples = recipe.percent != m_percent;
  CZR_Image resampled, bitmap;
  bool hasSubject = true;
  const auto prepare = [&](CZR_VyrnProgress* progress) {
    if (resamples && recipe.percent != 100) resampled = source.ResizedCopy(size.right, size.bottom, false);
    const CZR_Image& picture = recipe.percent == 100 ? source : resamples ? resampled : m_resampled;
    if (picture.IsEmpty()) return false;
    if (recipe.mode == TraceMode::Foreground) {
      bitmap = m_foreground.ExtractForeground(source, ToSourcePixels(m_crop), progress);
      hasSubject = !bitmap.IsEmpty();
      bitmap.Resize(size.right, size.bottom, false);
    } else {
      bitmap = MakeBitmap(picture, recipe, progress);
    }
    return bitmap.GetRect() == size;
  };
  if (const End end = RunStep(Text::kPreparing, prepare, NeedsWorker()); end != End::Done) {
    m_settings.m_nSamplingPercent = m_percent;
    return end == End::Nothing && !hasSubject ? End::NoForeground : end;
  }

  if (resamples) {
    m_crop = Rescaled(m_crop, GetPicture().GetRect(), size);
    m_resampled = std::move(resampled);
    m_percent = recipe.percent;
  }
  m_bitmap = std::move(bitmap);
  m_madeWith = recipe;
  m_settings.EnableAllColors();
  return End::Done;
}

void TraceRun::PaintMask(CZR_Rect pixels, bool isInk) {
  const CZR_Rect all = GetPicture().GetRect();
  pixels = {std::max(pixels.left, 0L), std::max(pixels.top, 0L), std::min(pixels.right, all.right),
            std::min(pixels.bottom, all.bottom)};
  if (pixels.Width() <= 0 || pixels.Height() <= 0) return;
  if (m_settings.m_nMode == TraceMode::Foreground) {
    m_foreground.Mark(m_source.image, ToSourcePixels(pixels), isInk);
    MarkDirty();
  }
  if (m_bitmap.IsEmpty() || !m_bitmap.GetPalette().empty()) return;
  for (long y = pixels.top; y < pixels.bottom; ++y)
    std::fill_n(m_bitmap.GetPixelAddress(pixels.left, y), pixels.Width(), isInk ? 0 : 255);
}

TraceRun::Traced TraceRun::TracePreview() { return Trace(&TraceRun::FinishPreview); }
TraceRun::Traced TraceRun::TraceResult() { return Trace(&TraceRun::FinishResult); }

TraceRun::Traced TraceRun::Trace(ObjectPtr (TraceRun::*finish)(ObjectPtr) const) {
  if (const End end = PrepareBitmap(); end != End::Done) return {end};
  ObjectPtr traced;
  const End end = RunStep(Text::kTracing, [&](CZR_VyrnProgress* progress) {
    traced = VectoriseBitmap(*progress);
    if (traced) traced = (this->*finish)(std::move(traced));
    return traced != nullptr;
  });
  return {end, end == End::Done ? std::move(traced) : nullptr};
}

ObjectPtr TraceRun::VectoriseBitmap(CZR_VyrnProgress& progress) const {
  if (m_settings.m_nMode == TraceMode::ColorLayers) return ZR_TraceColorLayers(m_bitmap, m_crop, m_settings, &progress);
  const BitPlane ink = ZR_InkOf(m_bitmap, 127, &m_crop);
  if (m_settings.m_nMode == TraceMode::Hull) return ZR_TraceOutlineHull(ink, &progress);
  ObjectPtr shape = ZR_TraceShape(ink, m_settings.GetOptions(), &progress);
  if (shape && m_settings.m_nDoubleLineTolerance > 0)
    ZR_RemoveDoubleLines(shape->GetPathList(), double(m_settings.m_nDoubleLineTolerance));
  return shape;
}

ObjectPtr TraceRun::FinishPreview(ObjectPtr traced) const {
  traced->ApplyMatrix(CZR_Matrix::Translation(m_crop.left, m_crop.top), TransformFlags::Bake);
  if (m_settings.m_nMode == TraceMode::ColorLayers) return traced;
  traced = ApplyOutline(std::move(traced));
  traced->SetStrokeColor(CZR_Color(StandardColor::Red));
  return traced;
}

ObjectPtr TraceRun::FinishResult(ObjectPtr traced) const {
  const CZR_Image &source = m_source.image, &picture = GetPicture();
  CZR_Matrix toPage = CZR_Matrix::Translation(m_crop.left, m_crop.top);
  toPage.Scale(double(source.GetWidth()) / picture.GetWidth(), double(source.GetHeight()) / picture.GetHeight());
  toPage.Concat(m_source.toPage);
  traced->ApplyMatrix(toPage, TransformFlags::Bake);
  if (m_settings.m_nMode == TraceMode::ColorLayers) return traced;

  if (m_settings.m_nMode == TraceMode::SingleColor) ZR_ColorTraced(*traced, CZR_Color(m_settings.m_nMatchColor));
  if (m_settings.m_bRemoveInnerPaths) ZR_RemoveInnerPaths(*traced);
  if (ObjectPtr folder = m_settings.m_bBreakApart ? ZR_BrokenApart(*traced) : nullptr) traced = std::move(folder);
  return ApplyOutline(std::move(traced));
}

ObjectPtr TraceRun::ApplyOutline(ObjectPtr traced) const {
  const CZR_VyrnTraceSettings& s = m_settings;
  if (s.m_nOutlineMode == TraceOutline::None) return traced;
  const OffsetJoin join = s.m_nOutlineMode == TraceOutline::Square  ? OffsetJoin::Square
                          : s.m_nOutlineMode == TraceOutline::Round ? OffsetJoin::Round
                                                                    : OffsetJoin::Miter;
  const double distance = s.m_dOutlineDistance * kUnitsPerInch * (s.m_bOutlineInside ? -1 : 1);
  ObjectPtr outline = ZR_Offset(std::array{traced.get()}, {join, distance, std::max(s.m_dOutlineMiterLimit, 0.0)});
  if (!outline) return traced;
  if (s.m_bRemoveInnerPaths) ZR_RemoveInnerPaths(*outline);
  return outline;
}
