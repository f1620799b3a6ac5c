#include "core/text/Lengths.h"

static CZR_String SayNumber(double inches, Unit unit) {
  CZR_String text = ZR_FormatText("%.2f", inches * ZR_GetUnitInfo(unit).perInch);
  text.RemoveSuffix(".00");
  return text == "-0" ? "0" : text;
}

CZR_String ZR_SayLength(double inches, Unit unit) {
  return ZR_FormatText("%s %s", SayNumber(inches, unit), ZR_GetSuffix(unit));
}

CZR_String ZR_SaySize(double width, double height, Unit unit) {
  return ZR_FormatText("%s × %s", SayNumber(width, unit), ZR_SayLength(height, unit));
}
