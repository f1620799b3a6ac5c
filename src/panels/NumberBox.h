// A number box of the side bar. It can be refreshed at any time, and says "Mixed" for objects
// that have different values.
#pragma once

#include "ui/controls/ControlEditBoxMeasure.h"

class NumberBox : public CZR_ControlEditBoxMeasure {
 public:
  // Shows the value times `factor`, as 50 for a half with 100. None: the objects have different values. Text that the
  // user is typing stays.
  void ShowValue(std::optional<double> value, int decimals, double factor = 1);
  void ShowLength(std::optional<double> inches, Unit unit, int decimals);

  // Gives the number as it is in the box, with the factor. None: it is no number, or beyond the limits, which is told.
  std::optional<double> GetTyped(double min, double max) const;
};
