// Start-up, hints, fonts, folders and addresses.
#pragma once

#include <vector>

#include "core/settings/Settings.h"

struct GeneralSettings {
#define KEYS "core/settings/groups/GeneralKeys.inc"
#include "core/settings/groups/Members.inc"
  std::vector<CZR_String> favorite_fonts{};
};
