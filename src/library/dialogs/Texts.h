// The texts that several windows of the library show.
#pragma once

#include "core/MessageBox.h"

namespace Text {
inline constexpr TextId kImportTitle{1013}, kTitleColumn{1216}, kCategoryColumn{1219}, kTypeColumn{1221};
inline constexpr TextId kInvalidValue{10001}, kDesignGone{29001}, kNameColumn{29002};
}  // namespace Text

// Tells why what was entered is refused; always false.
inline bool ZR_RefuseValue(TextId why) {
  CZR_MessageBox{ZR_MB_OK | ZR_MB_ICONERROR, CZR_String(Text::kInvalidValue), CZR_String(why)}.Show();
  return false;
}
