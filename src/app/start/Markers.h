// Files that the support asks a user to put on the desktop before a start. Each acts once, and is deleted.
#pragma once

#include <string_view>

void ZR_CheckLogMarker();  // or the Option key: the rest of the start is logged on the desktop
void ZR_LogStartStep(std::string_view step);
void ZR_EndStartLog();

void ZR_CheckResetMarker();  // the settings that were loaded give way to the defaults
