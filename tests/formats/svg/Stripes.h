// A pattern that a program other than ours can be asked to show.
#pragma once

#include "document/objects/EffectSettings.h"
#include "document/objects/VyrnObject.h"
#include "draw/Image.h"
#include "raster/Picture.h"

// Red stripes, as wide as a tenth of an inch, with nothing between them.
struct Stripes : EffectSettings {
  struct Painted : CZR_VyrnObject {
    void DrawExtra(CZR_DrawContext& context, DrawFlags) const override {
      CZR_Image image(300, 300, 32);
      image.SetHasAlpha(true);
      for (long at = 0; at < 300 * 300; ++at) {
        std::uint8_t* const pixel = image.GetPixelAddress(at % 300, at / 300);
        if (at / 10 % 2 == 0) pixel[0] = 200, pixel[3] = 255;
      }
      Picture::ForPreview(image)->Paint(context, {});
    }
  };
  bool Equals(const EffectSettings&) const override { return false; }
  ObjectPtr Build(CZR_VyrnObject&) const override { return std::make_unique<Painted>(); }
};
