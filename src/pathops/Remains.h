// What is left of a shape that is taken apart, combined or bent. Effects become its outline, but for piercing: a row of
// holes has no line that could be cut, so the outline below it is read, and what becomes of that is pierced anew.
#pragma once

#include "pathops/Inputs.h"

inline constexpr RenderFlags kOutlineOfRemains = RenderFlags::Effects | RenderFlags::Style;
inline constexpr CopyFlags kLookOfRemains = kLookAndName | CopyFlags::Holes;
