/*
 * Keeps a drag's edit from Begin on; once Commit has let go of it, the Cancel in End finds nothing
 * left.
 */
#include "canvas/VyrnDragState.h"

void CZR_VyrnDragState::Begin(int kind, std::unique_ptr<EditScope> edit, Point from) {
  m_edit = std::move(edit);
  m_kind = kind;
  m_isDragging = true;
  start = current = from;
}

void CZR_VyrnDragState::Commit() {
  if (m_edit) m_edit->Commit();
  m_edit.reset();
}

void CZR_VyrnDragState::Cancel() { m_edit.reset(); }

void CZR_VyrnDragState::End() {
  Cancel();
  m_kind = None;
  m_isDragging = false;
}
