// A label of several parts, "8 pieces · not mirrored", of which some can be clicked. In the layout: a QLabel.
#pragma once

#include <span>

#include "core/events/Event.h"
#include "ui/controls/Control.h"

struct LabelPart {
  enum Click { None, Shows, Acts };  // Acts: underlined, since a click changes something

  CZR_String text{};
  bool warns = false;
  Click click = None;
  bool startsRow = false;
  CZR_String tip{};  // at the whole label, as its parts are no widgets
};

class CZR_ControlStaticParts : public CZR_Control {
 public:
  // Shows them in this order. After parts that warn, which the caller puts first, a new row begins.
  void SetParts(std::span<const LabelPart> parts);
  TZR_Event<std::size_t> m_OnPick;  // the user has clicked the part with that index

 protected:
  void OnInit() override;
  bool IsCommand() const override { return false; }
};
