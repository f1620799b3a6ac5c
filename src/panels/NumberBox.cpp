#include "panels/NumberBox.h"

#include <algorithm>

#include "ui/Notice.h"

namespace Text {
constexpr TextId kMixed{14023};
}

void NumberBox::ShowValue(std::optional<double> value, int decimals, double factor) {
  if (m_impl.IsBeingTyped()) return;
  SetSpinPrecision(decimals);
  if (value)
    SetDouble(*value * factor, decimals);
  else
    SetText(CZR_String(Text::kMixed));
}

void NumberBox::ShowLength(std::optional<double> inches, Unit unit, int decimals) {
  if (m_impl.IsBeingTyped()) return;
  SetUnit(unit);
  ShowValue(inches, unit == Unit::Millimetre ? std::min(decimals, 2) : decimals, ZR_GetUnitInfo(unit).perInch);
}

std::optional<double> NumberBox::GetTyped(double min, double max) const {
  const std::optional<double> value = GetDouble();
  if (!value || (*value >= min && *value <= max)) return value;
  ZR_ShowRefused(m_impl.GetWidget(), GetText());
  return std::nullopt;
}
