// The mat of new projects.
#pragma once

#include "core/settings/Settings.h"

struct MatSettings {
#define KEYS "core/settings/groups/MatKeys.inc"
#include "core/settings/groups/Members.inc"
};
