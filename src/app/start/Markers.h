// Files that the support asks a user to put on the desktop before a start. Each acts once, and is deleted.
#pragma once

#include <string_view>

void ZR_CheckLogMarker();  // the file, or the Option key at start, has the rest of the start logged on the desktop
void ZR_LogStartStep(std::string_view step);
void ZR_EndStartLog();

void ZR_CheckResetMarker();  // the file has the settings that were just loaded replaced by the defaults
