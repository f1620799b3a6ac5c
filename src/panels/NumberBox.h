// A box of the side bar: it is refreshed at any time, and may stand for several objects that differ.
#pragma once

#include "ui/controls/ControlEditBoxMeasure.h"

class NumberBox : public CZR_ControlEditBoxMeasure {
 public:
  // None: they differ. What the user is typing stays.
  void ShowValue(std::optional<double> value, int decimals, double factor = 1);
  void ShowLength(std::optional<double> inches, Unit unit, int decimals);

  std::optional<double> GetTyped(double min, double max) const;  // none: no number, or none between them, which is told
};
