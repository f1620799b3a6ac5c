/*
 * Gives tools their default for Delete and Backspace: both count as used even when no document is
 * open, so they go no further.
 */
#include "canvas/VyrnToolUI.h"

#include "canvas/SelectionEdits.h"
#include "canvas/VyrnControlMatUI.h"
#include "workspace/VyrnWorkspaceUI.h"

bool CZR_VyrnToolUI::OnKeyDown(const KeyEvent& event) {
  if (event.key != Key::Delete && event.key != Key::Backspace) return false;
  if (CZR_VyrnDocument* const document = m_mat.GetWorkspace().GetDocument()) ZR_DeleteSelection(*document);
  return true;
}

CZR_VyrnPage* CZR_VyrnToolUI::GetPage() const { return m_mat.GetWorkspace().GetCurrentPage(); }
