// The unit that lengths are shown in: the current document's, or inches.
#pragma once

#include "core/Unit.h"
#include "document/VyrnDocument.h"
#include "workspace/VyrnWorkspaceUI.h"

inline Unit ZR_GetDisplayUnit(CZR_VyrnWorkspaceUI& workspace) {
  const CZR_VyrnDocument* const document = workspace.GetDocument();
  return ZR_UnitFromCode(document ? document->displayUnit : 0).value_or(Unit::Inch);
}
