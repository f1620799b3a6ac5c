#include "ui/controls/ControlButtonMenu.h"

#include "ui/Dialog.h"

void CZR_ControlButtonMenu::OnAction() {
  m_OnOpening.Fire(m_menu);
  if (m_menu.GetItemCount() == 0) return;
  const CZR_Rect button = GetScreenRect();
  const Code chosen = m_menu.TrackPopup({double(button.left), double(button.bottom)});
  if (chosen) GetDialog()->OnCommand(chosen);  // nothing is chosen when the dialog went away meanwhile
}
