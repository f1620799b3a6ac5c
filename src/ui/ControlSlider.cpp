#include "ui/ControlSlider.h"

// The widget moves off 0 by one step and is put back for the next.
void CZR_ControlStepper::OnAction() {
  m_step = int(m_impl.GetValue());
  m_impl.SetValue(0);
}
