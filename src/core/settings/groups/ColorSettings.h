// The colour picker.
#pragma once

#include "core/settings/Settings.h"

enum class PickerMode { Cmyk, Hsl, Rgb };

struct ColorSettings {
#define KEYS "core/settings/groups/ColorKeys.inc"
#include "core/settings/groups/Members.inc"
};
