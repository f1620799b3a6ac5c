// Lengths that nobody has chosen are round in the unit that they are shown in: 0.2 inches are 5 mm.
#pragma once

#include "core/settings/VyrnAppSettings.h"

double ZR_RoundIn(Unit unit, double inches);  // still in inches

// A setting in inches: round while it is the program's own, and as exact as it was typed otherwise.
double ZR_GetLength(double AppSettingsValues::*setting, Unit unit);
double ZR_GetLength(double AppSettingsValues::*setting, double inches, Unit unit);  // that has this value
// What the user has typed, to be stored; it stays as it is even where the program would have taken the same.
double ZR_AsChosen(double AppSettingsValues::*setting, double inches);
