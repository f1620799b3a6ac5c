// Outlines around objects, or inside them: a sticker's border, or steps from one colour to another.
#pragma once

#include "core/color/Color.h"
#include "pathops/Offset.h"

struct ShadowLayerSettings {
  OffsetJoin join = OffsetJoin::Miter;
  double size = 0.05;  // inches, of the first layer
  double miterLimit = 1;
  std::int64_t count = 1;
  double variance = 1;  // each layer is so many times as wide as the one before
  CZR_Color start{0x888888u}, end{};
  bool inset = false;     // the layers lie inside the objects
  bool blackout = false;  // holes are covered
  bool outlineOnly = false;

  void TakeColorsFrom(const CZR_Color& fill);  // takes darker colors than the fill
};

inline constexpr const char* kShadowLayerName = "Shadow Layer";
// True: a layer lies right behind the object. It does not follow when a text is changed.
bool ZR_HasShadowLayer(const CZR_VyrnObject& object);

// Gives a shape, or a group of them with the largest at the back. Null: there is no outline. `source` has the objects,
// and keeps what it has worked out for the next call. `simplify` is for the result; a preview does without, which is
// quicker.
ObjectPtr ZR_BuildShadowLayer(CZR_VyrnObjectUtilsOffset& source, const ShadowLayerSettings& settings, bool simplify);
