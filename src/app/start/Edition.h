// The defaults that differ when the program is installed as the edition of one maker of cutters.
#pragma once

#include "core/settings/SetupFiles.h"

struct AppSettingsValues;

// Called at each start. After the first one it leaves the settings as the user has them, but for one edition's mat and
// unit.
void ZR_ApplyEdition(const InstallerSetup& setup, AppSettingsValues& settings);
