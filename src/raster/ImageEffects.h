// An effect on the pictures of a selection: it is shown without touching them, and then takes their place.
#pragma once

#include <map>
#include <optional>
#include <span>
#include <vector>

#include "raster/Picture.h"
#include "raster/filters/Tone.h"

class CZR_DrawContext;
class CZR_VyrnObject;
class CZR_VyrnProgress;

enum class ImageEffect { BlackWhite = 1, Brightness, Grayscale, Halftone };

// Of all four effects; each reads its own.
struct CZR_VyrnImageFxSettings {
  enum class HalftoneType : int { Dithering, ErrorDiffusion };
  using enum HalftoneType;

  int threshold = 128;
  int brightness = 0, contrast = 0;
  GreyMethod greyMethod = GreyMethod::Average;
  int levels = 255;
  DitherMethod ditherMethod = DitherMethod::None;
  DitherPattern pattern = DitherPattern::Bayer;
  int matrix = 2;  // 2x2, 4x4, 8x8
  HalftoneType halftoneType = Dithering;
  int kernel = 0;  // Floyd, Stucki, Jarvis

  friend bool operator==(const CZR_VyrnImageFxSettings&, const CZR_VyrnImageFxSettings&) = default;
};

CZR_Image ZR_ApplyImageEffect(ImageEffect effect, const CZR_VyrnImageFxSettings& settings, const CZR_Image& image);

// The objects must stay while it lives. Copies of one picture are filtered once, and share the result.
class CZR_VyrnImageFx {
 public:
  explicit CZR_VyrnImageFx(ImageEffect effect) : m_effect(effect) {}
  // The images among them and below them, in the order in which their page has last numbered them.
  void AddObjects(std::span<CZR_VyrnObject* const> objects);
  const std::vector<CZR_VyrnObject*>& GetObjects() const { return m_objects; }
  std::optional<CZR_DoubleRect> GetBounds() const;  // units; none without images

  void Preview(const CZR_VyrnImageFxSettings& settings);
  void DrawResults(CZR_DrawContext& context) const;  // the objects as they are where there is none

  bool Apply(const CZR_VyrnImageFxSettings& settings, CZR_VyrnProgress& progress);  // with files; false: cancelled
  void CommitToObjects() const;                                                     // what Apply has made

 private:
  struct Work {
    std::optional<CZR_Image> pixels{};  // of the picture as it is; read when first needed
    PicturePtr preview{}, stored{};     // null: none yet, or the picture cannot be read
  };
  CZR_Image Filter(const Picture& picture, Work& work, const CZR_VyrnImageFxSettings& settings) const;

  ImageEffect m_effect;
  std::vector<CZR_VyrnObject*> m_objects;  // back to front
  std::map<PicturePtr, Work> m_work;
};
