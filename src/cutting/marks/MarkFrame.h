// Where the marks of a page lie.
#pragma once

#include "cutting/marks/VyrnRegMarks.h"

// Inches.
struct MarkFrame {
  CZR_DoubleRect area{};       // that the margins count from
  CZR_DoubleRect rectangle{};  // as the cutter is told of it
  Corners corners{};
};

// None: they go around the artwork, and there is none.
std::optional<MarkFrame> ZR_FindMarkFrame(CZR_VyrnPage& page, const MarkLayout& layout, const MarkValues& values,
                                          const MarkSetting& setting);
bool ZR_HasScannedSheet(const CZR_VyrnPage& page, const MarkLayout& layout);
