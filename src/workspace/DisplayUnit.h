// The unit that lengths are shown in: the current document's, or inches.
#pragma once

#include "core/text/Lengths.h"
#include "document/VyrnDocument.h"
#include "workspace/VyrnWorkspaceUI.h"

inline Unit ZR_GetDisplayUnit(const CZR_VyrnDocument& document) {
  return ZR_UnitFromCode(document.displayUnit).value_or(Unit::Inch);
}
inline Unit ZR_GetDisplayUnit(CZR_VyrnWorkspaceUI& workspace) {
  const CZR_VyrnDocument* const document = workspace.GetDocument();
  return document ? ZR_GetDisplayUnit(*document) : Unit::Inch;
}
