// The system's printers and the paper that pages are printed on. Lengths are inches.
#pragma once

#include "core/text/String.h"
#include "geometry/Point.h"

// As the paper lies: in landscape it is wider than high, and its margins are turned with it.
struct PageFormat {
  CZR_String printer{}, paperName{};  // as the system knows them; empty: no printer has been asked yet
  Point paper{8.5, 11};
  CZR_DoubleRect printable{0.25, 0.25, 8.25, 10.75};  // from the paper's top left corner
  bool landscape = false;
};

// What Page Setup has chosen, for this program alone; kept in the settings. Main thread.
PageFormat ZR_PageFormat();
void ZR_SetPageFormat(const PageFormat& format);
