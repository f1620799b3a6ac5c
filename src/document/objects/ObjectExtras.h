// Rare things of an object, in one record that it makes on first use. Only the code of CZR_VyrnObject includes it.
#pragma once

#include <array>

#include "document/objects/VyrnObject.h"

struct CZR_VyrnObject::Extras {
  RareLook look{};
  std::array<std::vector<std::uint32_t>, 2> dataIds{};
  // Built from the object, in its coordinates: they are shown through its matrix.
  ObjectPtr styleObject{};  // its shadow
  ObjectPtr effectObject{};
  ObjectPtr patternObject{};
};

struct CZR_VyrnObject::SavedState {
  CZR_Matrix transform;
  double strokeWidth;
  GradientPtr gradient;
};
