// The paper that new documents are printed on, see ZR_PageFormat: inches, as it lies.
#pragma once

#include "core/settings/Settings.h"

struct PageSettings {
#define KEYS "core/settings/groups/PageKeys.inc"
#include "core/settings/groups/Members.inc"
};
