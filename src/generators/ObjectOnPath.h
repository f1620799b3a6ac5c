// Copies of a pattern along a guide: placed whole, or bent with it.
#pragma once

#include "generators/Generated.h"
#include "pathops/Inputs.h"

namespace Text {
inline constexpr TextId kNoGuide{23009};
}

// Lengths are inches. Above is on the left of the way along the guide.
struct CZR_VyrnObjectOnPathParams {
  enum class Repeat : int { ByCount, AsManyAsFit };
  enum class Alignment : int { Below, Centered, Above };
  enum class Crop : int { NoCrop, KeepInside, KeepOutside };
  using enum Repeat;
  using enum Alignment;
  using enum Crop;

  Repeat repeat = ByCount;
  Alignment alignment = Centered;
  Crop crop = NoCrop;
  std::int64_t count = 0;  // copies beyond the first
  double startOffset = 0, spacing = 0, offset = 0;
  bool follow = true, stretch = false, warp = false, weld = false, reverse = false;

  bool TakesPictures() const { return crop == NoCrop && !weld; }  // which are never bent
};

// A group, or one welded shape. The inputs are only read. What would lie past the end of an open guide is left out.
Generated ZR_BuildObjectOnPath(const CZR_VyrnObject& guide, ObjectSpan pattern,
                               const CZR_VyrnObjectOnPathParams& params);
