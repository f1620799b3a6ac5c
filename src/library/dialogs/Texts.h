// The texts that several windows of the library show.
#pragma once

#include "core/text/SharedTexts.h"
#include "ui/RefuseValue.h"

namespace Text {
inline constexpr TextId kCategoryColumn{1219}, kTypeColumn{1221};
inline constexpr TextId kDesignGone{29001}, kNameColumn{29002};
inline constexpr TextId kWritingDesigns{1083};
}  // namespace Text
