// The settings outlive the program: what other folders keep copies of comes out of them at start, and all is written at
// the end.
#pragma once

void ZR_ApplySavedSettings();
void ZR_ApplyOptions();  // the part of it that the window of the options changes
bool ZR_SaveCutters();   // their ports, forces and presets; false: the user was told why not
void ZR_SaveSettings();  // when the main window has closed
