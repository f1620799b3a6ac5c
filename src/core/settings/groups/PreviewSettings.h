// What the preview of a cut shows.
#pragma once

#include "core/settings/Settings.h"

struct PreviewSettings {
#define KEYS "core/settings/groups/PreviewKeys.inc"
#include "core/settings/groups/Members.inc"
};
