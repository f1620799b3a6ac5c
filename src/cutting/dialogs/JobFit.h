// Whether a job fits its cutter.
#pragma once

#include <optional>

struct CutSession;

struct TooWide {
  double reach, widest;  // inches across the cutter: of the job, and what it takes
};
std::optional<TooWide> ZR_FindTooWide(const CutSession& session);  // none also where the cutter's width is not known

bool ZR_CopiesFit(const CutSession& session);
