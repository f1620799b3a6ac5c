// Finds KOV's printed scanning sheet in a photograph.
#pragma once

#include "draw/Image.h"

// The part of the mat that lies inside the sheet's frame: inches.
inline constexpr CZR_DoubleRect kScannedSheetArea{20 / 25.4, 20 / 25.4, 283 / 25.4, 283 / 25.4};

// The photograph's part inside the frame, as it is seen from straight above. None: it shows no such sheet. On any
// thread.
std::optional<CZR_Image> ZR_AnalyzeSheet(const CZR_Image& scan);
