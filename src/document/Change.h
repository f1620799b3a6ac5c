// What menus, panels and the mat refresh after, and how an edit knows that something has changed.
#pragma once

#include <cstdint>

#include "core/Flags.h"

enum class Change : unsigned {
  Selection = 1,
  Objects = 2,
  Pages = 4,
  Mat = 8,
  Documents = 16,  // which projects are open, which one is shown, or the name, file or notes of one
  // The document never tells of these, but other folders do, in the same way.
  Fonts = 32,
  Settings = 64
};

// Gives the next number for a change in any document. An edit that finds the same last number at its
// end has changed nothing.
std::uint64_t ZR_NextChange();
std::uint64_t ZR_LastChange();
