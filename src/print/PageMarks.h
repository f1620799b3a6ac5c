// A cutter's registration marks, on the paper that Page Setup has chosen for the document. Main thread.
#pragma once

#include "cutting/models/VyrnCutter.h"

MarkSetting ZR_GetMarkPaper(const CZR_VyrnDocument& document);
std::optional<BuiltMarks> ZR_BuildPageMarks(const CZR_VyrnCutter& cutter, CZR_VyrnPage& page,
                                            bool onlySelected = false);

void ZR_OfferMarksToFiles();  // at the start: exports and projects get those of the current cutter
