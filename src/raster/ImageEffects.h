// Effects on the pictures of a selection. A preview leaves the pictures as they are; Apply makes
// new ones that replace them.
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

// The settings of all four effects; each effect uses those that name it.
struct CZR_VyrnImageFxSettings {
  enum class HalftoneType : int { Dithering, ErrorDiffusion };
  using enum HalftoneType;

  int threshold = 128;                             // BlackWhite
  int brightness = 0, contrast = 0;                // Brightness: percent, -100 to 100
  GreyMethod greyMethod = GreyMethod::Average;     // Grayscale
  int levels = 255;                                // Grayscale
  DitherMethod ditherMethod = DitherMethod::None;  // BlackWhite and Grayscale
  // Of an ordered ditherMethod, and of a Halftone by Dithering.
  DitherPattern pattern = DitherPattern::Bayer;
  int matrix = 2;                         // 0 to 2: 2x2, 4x4, 8x8
  HalftoneType halftoneType = Dithering;  // Halftone
  int kernel = 0;                         // Halftone by ErrorDiffusion: 0 Floyd, 1 Stucki, 2 Jarvis

  friend bool operator==(const CZR_VyrnImageFxSettings&, const CZR_VyrnImageFxSettings&) = default;
};

CZR_Image ZR_ApplyImageEffect(ImageEffect effect, const CZR_VyrnImageFxSettings& settings, const CZR_Image& image);

// The objects must stay while it lives. Objects that share a picture also share the result, which is made once.
class CZR_VyrnImageFx {
 public:
  explicit CZR_VyrnImageFx(ImageEffect effect) : m_effect(effect) {}
  // Adds the images among the objects and below them, in the order in which their page last numbered them.
  void AddObjects(std::span<CZR_VyrnObject* const> objects);
  const std::vector<CZR_VyrnObject*>& GetObjects() const { return m_objects; }
  std::optional<CZR_DoubleRect> GetBounds() const;  // units; none without images

  void Preview(const CZR_VyrnImageFxSettings& settings);
  void DrawResults(CZR_DrawContext& context) const;  // draws an object as it is if it has no result yet

  bool Apply(const CZR_VyrnImageFxSettings& settings, CZR_VyrnProgress& progress);  // with files; false: cancelled
  void CommitToObjects() const;  // gives the objects what Apply has made

 private:
  struct Work {
    std::optional<CZR_Image> pixels{};  // the pixels of the picture without the effect; read when they are first needed
    PicturePtr preview{}, stored{};     // null: not made yet, or the picture cannot be read
  };
  CZR_Image Filter(const Picture& picture, Work& work, const CZR_VyrnImageFxSettings& settings) const;

  ImageEffect m_effect;
  std::vector<CZR_VyrnObject*> m_objects;  // the backmost first
  std::map<PicturePtr, Work> m_work;
};
