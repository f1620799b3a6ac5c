// Repeats a pattern along a guide: copies are placed as they are, or bent with the guide.
#pragma once

#include "generators/Generated.h"
#include "pathops/Inputs.h"

namespace Text {
inline constexpr TextId kNoGuide{23009};
}

// Lengths are in inches. Seen along the guide, "above" is on its left.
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
  std::int64_t count = 0;               // copies after the first one
  double startOffset = 0, spacing = 0;  // along the guide
  double offset = 0;                    // away from it, above
  bool follow = true;                   // copies turn with the guide
  bool stretch = false;                 // with ByCount, copies are made so wide that they fill the guide
  bool warp = false;                    // copies are bent
  bool weld = false;
  bool reverse = false;  // begins at the guide's end

  bool TakesPictures() const { return crop == NoCrop && !weld; }  // pictures are never bent
};

// Gives a group, or one welded shape. Guide and pattern do not change. Copies that would lie beyond the end of an
// open guide are left out.
Generated ZR_BuildObjectOnPath(const CZR_VyrnObject& guide, ObjectSpan pattern,
                               const CZR_VyrnObjectOnPathParams& params);
