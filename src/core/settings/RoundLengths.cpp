/*
 * Rounds a length to half of its first digit's place, or a twentieth when that digit is 1.
 */
#include "core/settings/RoundLengths.h"

#include <cmath>

double ZR_RoundIn(Unit unit, double inches) {
  const double perInch = ZR_GetUnitInfo(unit).perInch, shown = std::abs(inches * perInch);
  if (unit == Unit::Inch || !(shown > 0)) return inches;
  const double place = std::pow(10, std::floor(std::log10(shown)));  // of the first digit
  // 50.8 has place 10, so step 5 gives 50; 12.7 has step 0.5 and gives 12.5.
  const double step = (shown < 2 * place ? 0.05 : 0.5) * place;
  return std::copysign(std::round(shown / step) * step / perInch, inches);
}
