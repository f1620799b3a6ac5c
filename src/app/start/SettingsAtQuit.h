// Carries settings from one run of the program to the next. At start, those parts of the program get them that do not
// read the settings themselves, as what new objects begin with; at the end, all is collected and written.
#pragma once

void ZR_ApplySavedSettings();
void ZR_ApplyOptions();  // only those that the options window changes
bool ZR_SaveCutters();   // their ports, forces and presets; false: they were not saved, and the user was told why
void ZR_SaveSettings();  // called when the main window has closed
