#include "tools/VyrnPropTextInputDialog.h"

#include "core/State.h"
#include "core/text/Unicode.h"
#include "document/VyrnPage.h"
#include "document/undo/EditScope.h"
#include "text/SelectionText.h"
#include "text/Texts.h"
#include "text/Typing.h"
#include "tools/VyrnToolUI_Text.h"
#include "workspace/VyrnWorkspaceUI.h"

bool& ZR_TypesInDialog() {
  struct Typing {
    bool isInDialog = false;
  };
  return ZR_State<Typing>().isInDialog;
}

void CZR_VyrnPropTextInputDialog::Run(CZR_VyrnWorkspaceUI& workspace, TextKind kind) {
  EditScope edit(*workspace.GetDocument(), CZR_String(Text::kUndoTyping));
  CZR_VyrnPropTextInputDialog dialog(workspace, kind);
  if (dialog.DoModal("CZRNS_VyrnPropTextInputWindowController") == Answer::kOk) edit.Commit();
}

void CZR_VyrnPropTextInputDialog::UpdateControlsFromData() {
  const CZR_VyrnObjectGroupText* const text = ZR_GetSingleText(m_workspace.GetCurrentPage()->GetSelection());
  if (text) m_box.SetText(ZR_Utf16ToUtf8(text->GetText()));
}

void CZR_VyrnPropTextInputDialog::OnEditEnd(CZR_Control&) {
  if (ZR_AcceptsText(m_box.GetText()) && ZR_ReplaceSelectedText(*m_workspace.GetCurrentPage(), m_box.GetText(), m_kind))
    m_workspace.Changed(Change::Objects);
}
