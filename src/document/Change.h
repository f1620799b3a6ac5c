// What menus, panels and the mat refresh after, and how an edit knows that something has changed.
#pragma once

#include <cstdint>

#include "core/Flags.h"

enum class Change : unsigned {
  Selection = 1,
  Objects = 2,
  Pages = 4,
  Mat = 8,
  Documents = 16,
  Fonts = 32,
  Settings = 64
};

// Each change of any document takes the next number; an edit compares the last one before and after.
std::uint64_t ZR_NextChange();
std::uint64_t ZR_LastChange();
