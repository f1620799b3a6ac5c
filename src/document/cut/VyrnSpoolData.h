// What a project says of how it is to be cut, if another program has made it for that. The program keeps these values
// as they are, and does not cut by them.
#pragma once

#include "core/text/String.h"
#include "geometry/Point.h"

struct CZR_VyrnSpoolData {
  CZR_String name{}, cutter{}, model{}, application{};
  bool cutsDirectly = false;
  bool hasRegMarks = false;
  CZR_DoubleRect regMarkMargins{};                // inches
  bool useSegmentX = false, useSegmentY = false;  // as in PageRegMarks
  double segmentX = 0, segmentY = 0;
  friend bool operator==(const CZR_VyrnSpoolData&, const CZR_VyrnSpoolData&) = default;
};
