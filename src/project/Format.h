// The versions of the project format. Each line of the element tables says in which of them it stands.
#pragma once

#include "core/Flags.h"

enum class Format : unsigned {
  V2 = 1,
  V3Old = 2,  // a file of version 3 that holds the elements of version 2
  V3 = 4,
  V4 = 8,
  V5 = 16,     // the version that is saved
  V6 = 32,     // of newer programs; only read
  Exact = 64,  // undo and autosave: version 5 with all digits, and all that files leave out
  V1 = 128,    // only read; it shares no element with the others
};

inline constexpr Format kFrom6 = Format::V6 | Format::Exact;
inline constexpr Format kFrom5 = Format::V5 | kFrom6;
inline constexpr Format kFrom4 = Format::V4 | kFrom5;
inline constexpr Format kFrom3 = Format::V3 | kFrom4;
inline constexpr Format kOld = Format::V2 | Format::V3Old;
inline constexpr Format kAll = kOld | kFrom3;
