// Lengths that the user has not chosen are shown in round numbers of his unit: 0.2 inches become 5 mm.
#pragma once

#include <cmath>

#include "core/settings/Settings.h"

double ZR_RoundIn(Unit unit, double inches);  // still in inches

// What a window shows of a setting in inches: rounded while it has the program's own value, and exactly as typed if the
// user has chosen it. A window that only shows the setting calls this; one that also stores it calls ZR_KeepLength.
template <class Group>
double ZR_GetLength(double Group::*setting, double inches, Unit unit) {  // when the setting has this value
  return inches == Group().*setting ? ZR_RoundIn(unit, inches) : inches;
}
template <class Group>
double ZR_GetLength(double Group::*setting, Unit unit) {
  return ZR_GetLength(setting, ZR_Settings<Group>().*setting, unit);
}
// Gives the value to store for a length that the user has typed. If it equals the program's own, its last bit is
// changed, so that it still counts as chosen.
template <class Group>
double ZR_AsChosen(double Group::*setting, double inches) {
  return inches == Group().*setting ? std::nextafter(inches, HUGE_VAL) : inches;  // the last bit tells them apart
}
// For windows that propose the rounded length: if the user has not changed it, the setting keeps
// the program's own value.
template <class Group>
void ZR_KeepLength(double Group::*setting, double inches, Unit unit) {
  if (inches != ZR_GetLength(setting, unit)) ZR_Settings<Group>().*setting = ZR_AsChosen(setting, inches);
}
