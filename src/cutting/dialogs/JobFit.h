// Whether a job fits its cutter.
#pragma once

#include <optional>

#include "geometry/Point.h"

struct CutSession;

struct TooWide {
  double reach, widest;  // inches across the cutter: what the job needs, and what the cutter takes
  bool fitsTurned;       // the job fits if the mat goes in by its other side
};
std::optional<TooWide> ZR_FindTooWide(const CutSession& session);  // none also if the cutter's width is not known

bool ZR_CanTurn(const CutSession& session);  // the window offers to turn the mat, or to turn it back
// Whether the mat is turned for this job: the user wants it so, or has said nothing and the job fits only so.
bool ZR_GoesInByOtherSide(const CutSession& session);

struct TooLarge {
  Point size, largest;  // inches, upright: of the job, and of the cutter's largest mat
};
std::optional<TooLarge> ZR_FindTooLarge(const CutSession& session);  // only for models that have a largest mat

bool ZR_CopiesFit(const CutSession& session);
