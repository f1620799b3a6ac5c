// Import, export and previews of files.
#pragma once

#include "core/settings/Settings.h"

enum class SvgDpi { Dpi72, Dpi90, Dpi96, Dpi100, Dpi300 };             // where a drawing does not tell
enum class PlotOrigin { TopLeft, TopRight, BottomLeft, BottomRight };  // the corner that a plot counts from

struct FileSettings {
#define KEYS "core/settings/groups/FileKeys.inc"
#include "core/settings/groups/Members.inc"

  long GetSvgDpi() const;
};
