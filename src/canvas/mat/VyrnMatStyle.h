// How a maker's mat looks. Colours are packed as 0x00BBGGRR.
#pragma once

#include <cstdint>

#include "core/text/String.h"
#include "geometry/Point.h"

constexpr std::uint32_t ZR_PackRgb(std::uint32_t red, std::uint32_t green, std::uint32_t blue) {
  return blue << 16 | green << 8 | red;
}

// The arrow that shows how the mat goes in, and the mark of the corner where the cutter begins.
struct MatMarks {
  enum Arrow { None, Wide, TwoSmall, TwoWide, Small, Block };

  Arrow arrow = Wide;
  bool arrowInPreview = true;
  double originSize = 15;  // points at zoom 1; 0: no mark
  // The corner where the cutter begins: of an upright mat 0 top left, 1 top right, 2 bottom left, 3 bottom right.
  int originCorner = 2;
  bool isWedge = false;  // the mark is a small wedge outside the corner, with a hollow one at the next corner

  friend bool operator==(const MatMarks&, const MatMarks&) = default;
};

struct CZR_VyrnMatStyle {
  CZR_String name{};  // in the corners of the mat
  std::uint32_t background = ZR_PackRgb(255, 248, 219);
  std::uint32_t mat = 0;
  std::uint32_t area = 0xFFFFFF;  // of the cutting area
  std::uint32_t gridMinor = 0, gridMajor = 0;
  std::uint32_t ticks = 0, label = 0, numbers = 0, arrow = 0, origin = 0;
  MatMarks marks{};
  double cornerRadius = 10;    // points at any zoom
  Point labelInset{0, 0};      // points at zoom 1: by which the name lies further in than usual
  bool showsMaterial = false;  // shades the part of the mat that the material leaves free
  bool fullInPreview = false;  // previews show its frame, names, numbers and ticks, too

  friend bool operator==(const CZR_VyrnMatStyle&, const CZR_VyrnMatStyle&) = default;
};
