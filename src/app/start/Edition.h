// What the maker whose edition was installed wants to be different at first.
#pragma once

#include "core/settings/SetupFiles.h"

struct AppSettingsValues;

void ZR_ApplyEdition(const InstallerSetup& setup, AppSettingsValues& settings);
