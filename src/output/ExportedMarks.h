// The current cutter's registration marks, if they are wanted in an export. On any thread. `withNumbers`: and
// their labels, as outlines.
#pragma once

#include "document/DocumentHooks.h"
#include "pathops/Inputs.h"

inline PieceList ZR_MakeExportedMarks(const CZR_VyrnPage& page, bool areWanted, bool withNumbers = false) {
  PieceList marks;
  if (!areWanted || !ZR_DocumentHooks().regMarks) return marks;
  for (ObjectPtr& mark : ZR_DocumentHooks().regMarks(page, withNumbers)) marks.Keep(std::move(mark));
  return marks;
}
