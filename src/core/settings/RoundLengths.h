// Lengths that nobody has chosen are round in the unit that they are shown in: 0.2 inches are 5 mm.
#pragma once

#include <cmath>

#include "core/settings/Settings.h"

double ZR_RoundIn(Unit unit, double inches);  // still in inches

// A setting in inches: round while it is the program's own, and as exact as it was typed otherwise.
template <class Group>
double ZR_GetLength(double Group::*setting, double inches, Unit unit) {  // when the setting has this value
  return inches == Group().*setting ? ZR_RoundIn(unit, inches) : inches;
}
template <class Group>
double ZR_GetLength(double Group::*setting, Unit unit) {
  return ZR_GetLength(setting, ZR_Settings<Group>().*setting, unit);
}
// What the user has typed, to be stored; it stays as it is even where the program would have taken the same.
template <class Group>
double ZR_AsChosen(double Group::*setting, double inches) {
  return inches == Group().*setting ? std::nextafter(inches, HUGE_VAL) : inches;  // the last bit tells them apart
}
// When a window has proposed it and is left by OK: what was not touched stays the program's own.
template <class Group>
void ZR_KeepLength(double Group::*setting, double inches, Unit unit) {
  if (inches != ZR_GetLength(setting, unit)) ZR_Settings<Group>().*setting = ZR_AsChosen(setting, inches);
}
