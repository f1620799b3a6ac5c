// Whether a job fits its cutter.
#pragma once

#include <optional>
#include <vector>

#include "geometry/Point.h"

struct CutSession;

std::vector<CZR_DoubleRect> ZR_ListSheets(const CutSession& session);  // units: what is cut at a time, a job or a tile

struct TooWide {
  double reach, widest;  // inches across the cutter: of the job, and what it takes
  bool fitsTurned;       // the mat, by its other side
};
std::optional<TooWide> ZR_FindTooWide(const CutSession& session);  // none also where the cutter's width is not known

bool ZR_CopiesFit(const CutSession& session);
