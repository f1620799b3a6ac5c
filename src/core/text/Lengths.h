// Lengths as texts tell them, given in inches: "12 in", "11.75 × 8.50 in", "0.79 in".
#pragma once

#include "core/Unit.h"
#include "core/text/String.h"

constexpr std::string_view ZR_GetSuffix(Unit unit) { return unit == Unit::Inch ? "in" : ZR_GetUnitInfo(unit).name; }

CZR_String ZR_SayLength(double inches, Unit unit);
CZR_String ZR_SaySize(double width, double height, Unit unit);
