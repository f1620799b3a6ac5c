/*
 * Filters the pictures of selected image objects, first for display and then for good. AddObjects
 * lists the objects and keeps one Work for each distinct picture. Preview and Apply fill these
 * Works, and DrawResults and CommitToObjects find an object's result by the picture it holds at
 * that moment. The objects get new pictures only in CommitToObjects, so a caller that skips it
 * after a cancelled Apply leaves them as they were.
 */
#include "raster/ImageEffects.h"

#include "core/threads/Job.h"
#include "raster/VyrnObjectImage.h"

static Dither HalftoneOf(const CZR_VyrnImageFxSettings& settings) {
  constexpr DitherMethod kKernels[] = {DitherMethod::Floyd, DitherMethod::Stucki, DitherMethod::Jarvis};
  // The clamp keeps a kernel outside 0 to 2 from reading past the table.
  if (settings.halftoneType == settings.ErrorDiffusion) return {kKernels[std::clamp(settings.kernel, 0, 2)]};
  return {DitherMethod::Ordered, settings.pattern, 2L << settings.matrix};
}

CZR_Image ZR_ApplyImageEffect(ImageEffect effect, const CZR_VyrnImageFxSettings& settings, const CZR_Image& image) {
  constexpr int kMiddle = 127;
  const Dither dither{settings.ditherMethod, settings.pattern, 2L << settings.matrix};
  switch (effect) {
    case ImageEffect::BlackWhite:
      return ZR_WithAlphaOf(image, ZR_BlackWhite(image, settings.threshold, dither));
    case ImageEffect::Grayscale:
      return ZR_WithAlphaOf(image, ZR_Grayscale(image, settings.greyMethod, settings.levels, dither));
    case ImageEffect::Halftone:
      // Halftone splits at a fixed level and ignores settings.threshold.
      return ZR_WithAlphaOf(image, ZR_BlackWhite(image, kMiddle, HalftoneOf(settings)));
    default:
      return ZR_Brightness(image, settings.brightness, settings.contrast);
  }
}

void CZR_VyrnImageFx::AddObjects(std::span<CZR_VyrnObject* const> objects) {
  for (CZR_VyrnObject* const top : objects) {
    top->Walk([this](CZR_VyrnObject& object) {
      const CZR_VyrnObjectImage* const image = ZR_AsImage(object);
      if (!image) return;
      m_objects.push_back(&object);
      // A picture that is already known keeps its Work, with the pixels and results in it.
      m_work.try_emplace(image->GetPicture());
    });
  }
  // Sorts the objects of earlier calls too, since DrawResults paints in this order.
  std::ranges::stable_sort(m_objects, {}, &CZR_VyrnObject::GetTreeOrder);
}

std::optional<CZR_DoubleRect> CZR_VyrnImageFx::GetBounds() const {
  if (m_objects.empty()) return std::nullopt;
  CZR_DoubleRect bounds = m_objects.front()->GetBounds();
  for (const CZR_VyrnObject* const object : m_objects) bounds.Include(object->GetBounds());
  return bounds;
}

CZR_Image CZR_VyrnImageFx::Filter(const Picture& picture, Work& work, const CZR_VyrnImageFxSettings& settings) const {
  // The decoded pixels stay unfiltered, so new settings start from them again and effects do not
  // add up.
  if (!work.pixels) work.pixels = picture.Decode();
  return work.pixels ? ZR_ApplyImageEffect(m_effect, settings, *work.pixels) : CZR_Image();
}

void CZR_VyrnImageFx::Preview(const CZR_VyrnImageFxSettings& settings) {
  // For an unreadable picture Filter gives an empty image and ForPreview null, so DrawResults
  // paints the object's own picture.
  for (auto& [picture, work] : m_work) work.preview = Picture::ForPreview(Filter(*picture, work, settings));
}

void CZR_VyrnImageFx::DrawResults(CZR_DrawContext& context) const {
  for (CZR_VyrnObject* const object : m_objects) {
    const CZR_VyrnObjectImage& image = *ZR_AsImage(*object);
    const auto work = m_work.find(image.GetPicture());
    const bool hasPreview = work != m_work.end() && work->second.preview;
    (hasPreview ? work->second.preview : image.GetPicture())->Paint(context, image.GetImageMatrix());
  }
}

bool CZR_VyrnImageFx::Apply(const CZR_VyrnImageFxSettings& settings, CZR_VyrnProgress& progress) {
  long done = 0;
  for (auto& [picture, work] : m_work) {
    if (progress.IsCancelled()) return false;
    work.stored = Picture::FromImage(Filter(*picture, work, settings));
    progress.SetProgress(++done, std::ssize(m_work));
  }
  // Catches a cancel that came during the last picture, after the check in the loop.
  return !progress.IsCancelled();
}

void CZR_VyrnImageFx::CommitToObjects() const {
  for (CZR_VyrnObject* const object : m_objects) {
    CZR_VyrnObjectImage& image = *ZR_AsImage(*object);
    const auto work = m_work.find(image.GetPicture());
    if (work != m_work.end() && work->second.stored) image.ReplacePicture(work->second.stored);
  }
}
