// A warp is a function of a point. Each kind has a record of settings, in inches and degrees, and a ZR_MakeWarp that
// makes the function for those settings and for the box of the warped objects (units).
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
  NoOutline,  // only pictures and empty groups are selected
  Flat,       // the selection has no width, or no height
  NoImage,    // a point is at a pole or beyond, or goes too far out
  NoCone,     // a cup's slanted side is shorter than the distance between its rims
  NothingLeft
};

}  // namespace Fx

struct Warp {
  enum class Placing { InPlace, Gathered };  // in each source's place; or all in one group on top, centred
  enum class Guide { Plain, Dashed, Kept };  // Kept: the guide becomes a part of the result

  PointMap map{};
  Fx::Fault fault = Fx::Fault::None;
  Placing placing = Placing::InPlace;
  const char* groupName = "";
  std::shared_ptr<CZR_VyrnPathList> guide{};  // lines that the preview shows, along which objects are bent; null: none
  Guide guideKind = Guide::Plain;
  bool previewsOutlines = false;
  bool untangles = false;  // outlines will cross themselves, and the crossings must be removed
};
