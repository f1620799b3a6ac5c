// Whether a job fits its cutter.
#pragma once

#include <optional>

#include "geometry/Point.h"

struct CutSession;

struct TooWide {
  double reach, widest;  // inches across the cutter: of the job, and what it takes
  bool fitsTurned;       // the job fits if the mat goes in by its other side
};
std::optional<TooWide> ZR_FindTooWide(const CutSession& session);  // none also where the cutter's width is not known

bool ZR_CanTurn(const CutSession& session);  // turning the mat is offered, or needed
// What is too wide for the cutter goes in lengthways, if it fits so, and what the user has turned.
bool ZR_GoesInByOtherSide(const CutSession& session);

struct TooLarge {
  Point size, largest;  // inches, upright: of the job, and of the cutter's largest mat
};
std::optional<TooLarge> ZR_FindTooLarge(const CutSession& session);  // only for models that have a largest mat

bool ZR_CopiesFit(const CutSession& session);
