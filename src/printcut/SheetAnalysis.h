// Finds KOV's printed scanning sheet in a photograph.
#pragma once

#include "draw/Image.h"

// Where the picture belongs on the mat: inches.
inline constexpr CZR_DoubleRect kScannedSheetArea{20 / 25.4, 20 / 25.4, 283 / 25.4, 283 / 25.4};

// What lies inside the sheet's frame, upright. None: there is no such sheet in it. On any thread.
std::optional<CZR_Image> ZR_AnalyzeSheet(const CZR_Image& scan);
