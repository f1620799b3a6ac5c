// The selected objects as things that may be replaced or deleted, from the back.
#pragma once

#include "document/VyrnPage.h"
#include "pathops/Inputs.h"

inline ObjectList ZR_GetSources(const CZR_VyrnPage& page) {
  return ZR_SortedFromBack(ZR_WithWholeTexts(page.GetSelection().GetObjects()));
}
