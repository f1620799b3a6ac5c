// Controls that hold a whole number within a range. What the user does with them reaches the dialog as a command.
#pragma once

#include "ui/controls/Control.h"

class CZR_ControlSlider : public CZR_Control {
 public:
  void SetRange(long min, long max) { m_impl.SetRange(min, max); }
  void SetPos(long value) { m_impl.SetValue(value); }  // kept within the range
  long GetPos() const { return m_impl.GetValue(); }
  // True while the mouse holds the handle. With the layout's property tellsRelease, the dialog gets one more
  // command when it is let go.
  bool IsHeld() const { return m_impl.IsHeld(); }
};

// Two arrows, each click one step. In the layout a CZRNS_Stepper.
class CZR_ControlStepper : public CZR_Control {
 public:
  int GetStep() const { return m_step; }  // what the last click did: 1 up, -1 down

 protected:
  void OnAction() override;

 private:
  int m_step = 0;
};

class CZR_ControlProgressBar : public CZR_Control {
 public:
  void SetRange(long min, long max);
  void SetValue(long value);  // kept within the range
  long GetValue() const { return m_value; }
  void StepUp() { SetValue(GetValue() + 1); }

 private:
  long m_min = 0, m_max = 100, m_value = 0;
};
