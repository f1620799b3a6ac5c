// The defaults that differ when the program is installed as the edition of one maker of cutters.
#pragma once

#include "core/settings/SetupFiles.h"

struct AppSettingsValues;

void ZR_ApplyEdition(const InstallerSetup& setup, AppSettingsValues& settings);
