// A warp is a function of a point. Each kind has a record of settings, in inches and degrees, and a ZR_MakeWarp that
// makes the function from it and from the box of what is bent, in units.
#pragma once

#include <memory>
#include <numbers>

#include "effects/VyrnTranslateCurve.h"
#include "geometry/PageUnits.h"
#include "geometry/VyrnPathList.h"

namespace Fx {

// Why an effect has no result.
enum class Fault {
  None,
  NoOutline,  // nothing but pictures and empty groups is selected
  Flat,       // what is selected has no width, or no height
  NoImage,    // a point lies at a pole or beyond, or gets too far
  NoCone,     // the side of a cup is shorter than its rims are apart
  NothingLeft
};

}  // namespace Fx

struct Warp {
  enum class Placing { InPlace, Gathered };  // each in its source's place; or all in one group on top, centred
  enum class Guide { Plain, Dashed, Kept };  // Kept: it becomes a part of the result

  PointMap map{};
  Fx::Fault fault = Fx::Fault::None;
  Placing placing = Placing::InPlace;
  const char* groupName = "";
  std::shared_ptr<CZR_VyrnPathList> guide{};  // of the preview, where the map puts things; may be null
  Guide guideKind = Guide::Plain;
  bool previewsOutlines = false;
  bool untangles = false;  // it makes outlines cross themselves, and the crossings are to go
};
