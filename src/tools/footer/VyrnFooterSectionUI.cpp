#include "tools/footer/VyrnFooterSectionUI.h"

#include "document/VyrnDocument.h"
#include "workspace/VyrnWorkspaceUI.h"

Unit CZR_VyrnFooterSectionUI::GetUnit() const {
  const CZR_VyrnDocument* const document = m_workspace.GetDocument();
  return document ? ZR_UnitFromCode(document->displayUnit).value_or(Unit::Inch) : Unit::Inch;
}
