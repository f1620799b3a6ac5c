// Which font a text is painted with.
#pragma once

#include "core/text/String.h"

struct CZR_FontInfo {
  enum Style : unsigned {
    kBold = 1,
    kItalic = 2,
    kUnderline = 4,
    kOutline = 8,
    kShadow = 16,
    kCondense = 32,
    kExtend = 64,
  };

  long size = 12;      // in units of the drawing
  long id = 0;         // a number that a caller may give each family, for IsSameFont and Assign
  CZR_String face{};   // a family's name; empty is the standard one
  unsigned style = 0;  // painting heeds bold and italic

  bool IsBold() const { return style & kBold; }
  bool IsItalic() const { return style & kItalic; }
  void SetBold(bool bold) { style = bold ? style | kBold : style & ~kBold; }
  void SetItalic(bool italic) { style = italic ? style | kItalic : style & ~kItalic; }

  bool IsSameFont(const CZR_FontInfo& other) const { return id == other.id && style == other.style; }
  bool IsSameFontAndSize(const CZR_FontInfo& other) const { return IsSameFont(other) && size == other.size; }
  bool Assign(const CZR_FontInfo& other);  // true if that has changed anything; the family is copied only with a new id
  CZR_String GetStyleText() const;         // "Bold Italic", or "Regular"
};
