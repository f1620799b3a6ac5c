// Labels.
#pragma once

#include "core/events/Event.h"
#include "ui/controls/Control.h"

using CZR_ControlGroupBox = CZR_Control;  // a titled frame: SetText

class CZR_ControlStaticText : public CZR_Control {
 public:
  void SetInt(long value);
  void SetDouble(double value, int decimals);
};

// A QLabel whose text is a link. A click opens its address or, if it has none, fires m_OnClick. Tab and Return work,
// too.
class CZR_ControlStaticLink : public CZR_Control {
 public:
  void SetText(std::string_view text);
  CZR_String GetText() const { return m_text; }
  void SetURL(std::string_view url) { m_url = CZR_String(url); }

  TZR_Event<CZR_ControlStaticLink&> m_OnClick;

 protected:
  void OnInit() override { SetText(m_impl.GetText()); }
  void OnAction() override;

 private:
  CZR_String m_text{}, m_url{};
};
