// Lists the selected objects that a generator may replace or delete, the backmost first.
#pragma once

#include "document/VyrnPage.h"
#include "pathops/Inputs.h"

inline ObjectList ZR_GetSources(const CZR_VyrnPage& page) {
  return ZR_SortedFromBack(ZR_WithWholeTexts(page.GetSelection().GetObjects()));
}
