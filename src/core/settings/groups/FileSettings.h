// Import, export and previews of files.
#pragma once

#include "core/settings/Settings.h"

struct FileSettings {
#define KEYS "core/settings/groups/FileKeys.inc"
#include "core/settings/groups/Members.inc"

  long GetSvgDpi() const;
};
