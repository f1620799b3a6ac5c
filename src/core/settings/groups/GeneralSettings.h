// Start-up, hints, folders and addresses.
#pragma once

#include "core/settings/Settings.h"

struct GeneralSettings {
#define KEYS "core/settings/groups/GeneralKeys.inc"
#include "core/settings/groups/Members.inc"
};
