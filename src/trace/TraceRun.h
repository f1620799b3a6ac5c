// Leads from a picture to traced objects: resamples, crops and masks it, and traces it by the settings.
#pragma once

#include "trace/TraceSource.h"
#include "trace/VyrnGrabCutState.h"
#include "trace/core/VyrnTraceSettings.h"

// Use it on the main thread. Long steps run as jobs, and all that is shown stays as it is until they end. Pixels are
// those of the resampled picture.
class TraceRun {
 public:
  enum class End { Done, Cancelled, Nothing, NoForeground };  // Nothing: there was no ink, or too little memory
  struct Traced {
    End end = End::Nothing;
    ObjectPtr object{};  // null unless `end` is Done
  };

  explicit TraceRun(CZR_VyrnTraceSettings& settings) : m_settings(settings) {}
  CZR_VyrnTraceSettings& GetSettings() const { return m_settings; }

  void SetSource(TraceSource source);  // uncropped. It sets the threshold by the picture, and the colour to match
  bool HasSource() const { return !m_source.image.IsEmpty(); }
  const TraceSource& GetSource() const { return m_source; }
  const CZR_Image& GetPicture() const { return m_resampled.IsEmpty() ? m_source.image : m_resampled; }
  const CZR_Rect& GetCrop() const { return m_crop; }
  bool IsCropped() const { return m_crop != GetPicture().GetRect(); }
  void SetCrop(const CZR_Rect& crop);  // must be inside the picture

  // One byte a pixel: ink is below 128 or, if there is a palette, each byte is the index of a colour. Empty
  // until the first one is made.
  const CZR_Image& GetBitmap() const { return m_bitmap; }
  bool IsDirty() const { return m_madeWith != GetRecipe(); }
  void MarkDirty() { m_madeWith.reset(); }
  bool NeedsWorker() const;
  // Makes the bitmap again if it is out of date. If that is not done, all stays as it was, and the setting
  // for resampling is put back.
  End PrepareBitmap();
  void PaintMask(CZR_Rect pixels, bool isInk);  // lasts until the next bitmap is made; marks of the foreground stay

  Traced TracePreview();  // in pixels; red unless the trace has colors
  Traced TraceResult();   // in the picture's place on the page

  ObjectPtr MakeImageObject() const { return m_source.MakeImageObject(ToSourcePixels(m_crop)); }  // the cropped part

 private:
  struct Recipe {  // all settings from which the bitmap is made
    TraceMode mode;
    long level;  // the threshold, the tolerance or the number of colours
    unsigned color;
    long percent;
    std::optional<long> highPass, lowPass;
    bool byAlpha, median;
    friend bool operator==(const Recipe&, const Recipe&) = default;
  };
  Recipe GetRecipe() const;
  static CZR_Image MakeBitmap(const CZR_Image& picture, const Recipe& recipe, const CZR_VyrnProgress* progress);
  CZR_Rect ToSourcePixels(const CZR_Rect& pixels) const;  // all pixels of the source that the given ones touch
  Traced Trace(ObjectPtr (TraceRun::*finish)(ObjectPtr) const);
  ObjectPtr VectoriseBitmap(CZR_VyrnProgress& progress) const;
  ObjectPtr FinishPreview(ObjectPtr traced) const;
  ObjectPtr FinishResult(ObjectPtr traced) const;
  ObjectPtr ApplyOutline(ObjectPtr traced) const;

  CZR_VyrnTraceSettings& m_settings;
  TraceSource m_source;
  long m_percent = 100;
  CZR_Image m_resampled;  // empty: the source is not resampled
  CZR_Rect m_crop;
  CZR_Image m_bitmap;
  std::optional<Recipe> m_madeWith;
  CZR_VyrnGrabCutState m_foreground;  // in the source's pixels: resampling would only slow it down
};
