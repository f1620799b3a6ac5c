// Tells the user why what was entered is refused.
#pragma once

#include "core/MessageBox.h"

namespace Text {
inline constexpr TextId kInvalidValue{10001};
}

// Always false, so that a check can end with `return ZR_RefuseValue(…)`.
inline bool ZR_RefuseValue(const CZR_String& why, unsigned icon = ZR_MB_ICONERROR) {
  CZR_MessageBox{ZR_MB_OK | icon, CZR_String(Text::kInvalidValue), why}.Show();
  return false;
}
inline bool ZR_RefuseValue(TextId why, unsigned icon = ZR_MB_ICONERROR) {
  return ZR_RefuseValue(CZR_String(why), icon);
}
