// Strips that keep the inner parts of a stencil in place, or tie shapes together.
#pragma once

#include "pathops/Inputs.h"

struct StencilBridge {
  Point from{}, to{};  // inches, like the width
  double width = 0.1;
  bool cuts = true;  // out of what it crosses, but not of the sheet around; else it is welded to the first such object
};

// Texts become groups of shapes. Gives the number of objects that have changed.
std::size_t ZR_ApplyStencilBridge(ObjectSpan objects, const StencilBridge& bridge);
