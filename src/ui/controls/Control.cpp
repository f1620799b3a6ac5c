#include "ui/controls/Control.h"

#include "ui/Dialog.h"

CZR_Control::~CZR_Control() {
  if (m_dialog) m_dialog->Forget(*this);
}

CZR_Rect CZR_Control::GetClientRect() const {
  const CZR_Rect frame = m_impl.GetFrame();
  return {0, 0, frame.Width(), frame.Height()};
}

void CZR_Control::TellDialog() {
  if (m_dialog) m_dialog->m_impl.Send(m_code);
}
