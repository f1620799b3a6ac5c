// Buttons of every kind. A click reaches the dialog as a command: the button's code.
#pragma once

#include "ui/controls/Control.h"

class CZR_ControlButton : public CZR_Control {
 public:
  void SetImage(std::string_view icon) { m_impl.SetIcon(icon); }  // in res/icons/
  void MakeDefault() { m_impl.MakeDefault(); }                    // Return presses it, and no other
};

// A button that stays down when it is pressed.
class CZR_ControlButtonSticky : public CZR_ControlButton {
 public:
  void SetPressed(bool pressed) { m_impl.SetValue(pressed); }
  bool IsPressed() const { return m_impl.GetValue() != 0; }
};

class CZR_ControlCheckBox : public CZR_Control {
 public:
  enum State { Off, On, Mixed };  // a click on a mixed box turns it on
  void SetState(State state) { m_impl.SetCheckState(state); }
  State GetState() const { return State(m_impl.GetCheckState()); }
  void SetCheck(bool checked) { SetState(checked ? On : Off); }
  bool GetCheck() const { return GetState() == On; }
};

// Radio buttons in one group box exclude each other.
class CZR_ControlRadioButton : public CZR_Control {
 public:
  void SetCheck(bool checked) { m_impl.SetValue(checked); }
  bool GetCheck() const { return m_impl.GetValue() != 0; }
};
