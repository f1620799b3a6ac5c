// Data in a project that another program has sent to be cut at once.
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
