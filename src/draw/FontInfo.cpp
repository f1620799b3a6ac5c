// Comparing and naming fonts.
#include "draw/FontInfo.h"

bool CZR_FontInfo::Assign(const CZR_FontInfo& other) {
  if (IsSameFontAndSize(other)) return false;
  if (id != other.id) face = other.face;
  id = other.id;
  size = other.size;
  style = other.style;
  return true;
}

CZR_String CZR_FontInfo::GetStyleText() const {
  static constexpr const char* kWords[] = {"Bold", "Italic", "Underline", "Outline", "Shadow", "Condense", "Extend"};
  CZR_String text;
  for (unsigned bit = 0; bit < std::size(kWords); ++bit) {
    if (!(style >> bit & 1)) continue;
    if (!text.empty()) text += ' ';
    text += kWords[bit];
  }
  return text.empty() ? "Regular" : text;
}
