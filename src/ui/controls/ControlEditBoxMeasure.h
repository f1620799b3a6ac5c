// A length, an angle or a percentage, shown with its unit. Another unit may be typed: "30 mm" into a box of inches.
#pragma once

#include "core/Unit.h"
#include "ui/controls/ControlEditBox.h"

enum class MeasureUnit { None, Inch, Millimetre, Centimetre, Points, Percent, Metre, Foot, Degrees };

constexpr MeasureUnit ZR_ToMeasureUnit(Unit unit) {
  switch (unit) {
    case Unit::Inch:
      return MeasureUnit::Inch;
    case Unit::Millimetre:
      return MeasureUnit::Millimetre;
    case Unit::Centimetre:
      return MeasureUnit::Centimetre;
  }
  return MeasureUnit::Inch;
}

class CZR_ControlEditBoxMeasure : public CZR_ControlEditBox {
 public:
  // With `convert` the length is shown in the new unit at once; otherwise the text stays until the next value is set.
  void SetUnit(MeasureUnit unit, bool convert = false);
  void SetUnit(Unit unit, bool convert = false) { SetUnit(ZR_ToMeasureUnit(unit), convert); }
  void SetText(std::string_view text);  // a number is shown with the box's unit, anything else as it is

 protected:
  void OnEditEnd() override;      // shows what was typed in the box's unit; without a number, what was there before
  void LimitTyping() override {}  // anything may be typed, since units are: the filter only says if numbers are whole
  std::optional<double> Read(std::string_view text) const override;
  CZR_String Write(double value, int decimals) const override;

 private:
  MeasureUnit m_unit = MeasureUnit::Inch;
};
