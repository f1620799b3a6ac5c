// Rare data of an object, in a record that is made on first use. Only the code of CZR_VyrnObject includes it.
#pragma once

#include <array>

#include "document/objects/VyrnObject.h"

struct CZR_VyrnObject::Extras {
  RareLook look{};
  std::array<std::vector<std::uint32_t>, 2> dataIds{};  // by DataIds
  // Results built from the object, in its own coordinates: they are shown through its matrix.
  ObjectPtr styleObject{};  // its shadow layer
  ObjectPtr effectObject{};
  ObjectPtr patternObject{};
};

struct CZR_VyrnObject::SavedState {
  CZR_Matrix transform;
  double strokeWidth;
  GradientPtr gradient;
};
