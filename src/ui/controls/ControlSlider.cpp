#include "ui/controls/ControlSlider.h"

#include <algorithm>
#include <cmath>

// An arrow moves the widget off 0 by one step, and here it is put back for the next one.
void CZR_ControlStepper::OnAction() {
  m_step = int(m_impl.GetValue());
  m_impl.SetValue(0);
}

void CZR_ControlProgressBar::SetRange(long min, long max) {
  m_min = min;
  m_max = std::max(min, max);
  SetValue(m_value);
}

void CZR_ControlProgressBar::SetValue(long value) {
  constexpr long kSteps = 1000;  // jobs count bytes, the widget only up to 2^31
  m_value = std::clamp(value, m_min, m_max);
  m_impl.SetRange(0, m_max > m_min ? kSteps : 0);
  if (m_max > m_min)
    m_impl.SetValue(std::lround((double(m_value) - double(m_min)) / (double(m_max) - double(m_min)) * kSteps));
}
