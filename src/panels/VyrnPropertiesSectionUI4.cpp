/*
 * Gives the sections access to the selection of the current page, and runs their changes to it as
 * steps in the history. GetSelection decides whether there is anything to edit. EditSelection
 * builds on it, and runs the callback either within an action that is already open or as a named
 * edit of its own.
 */
#include "panels/VyrnPropertiesSectionUI4.h"

#include "canvas/VyrnControlMatUI.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"
#include "workspace/DisplayUnit.h"
#include "workspace/LargeWork.h"

CZR_VyrnSelection* CZR_VyrnPropertiesSectionUI4::GetSelection() const {
  CZR_VyrnPage* const page = m_workspace.GetCurrentPage();
  if (!page) return nullptr;
  CZR_VyrnSelection& selection = page->GetSelection();
  const auto isNoFolder = [](const CZR_VyrnObject* object) { return object->GetKind() != ObjectKind::Folder; };
  return std::ranges::any_of(selection.GetObjects(), isNoFolder) || selection.CountObjects() > 0 ? &selection : nullptr;
}

Unit CZR_VyrnPropertiesSectionUI4::GetUnit() const { return ZR_GetDisplayUnit(m_workspace); }

void CZR_VyrnPropertiesSectionUI4::EditSelection(TextId name, const std::function<void(CZR_VyrnSelection&)>& change) {
  // Comes before GetSelection, so that the change works on the selection as the finished tool
  // leaves it.
  m_workspace.GetMatView().FinishToolActions(kSideBarEdit);
  CZR_VyrnSelection* const selection = GetSelection();
  if (!selection) return;
  CZR_VyrnDocument& document = *m_workspace.GetDocument();
  const auto edit = [&] {
    change(*selection);
    return true;
  };
  if (document.GetOpenAction())
    edit();  // while a slider is dragged, all changes are one step
  else
    ZR_RunEdit(document, CZR_String(name), edit);
}
