// The inside of a shape as strokes, for a pen or a blade. They take the place of its fill.
#pragma once

#include "generators/GeneratedEffect.h"

enum class LineFillKind : int { Contours, GraduatedLines, GraduatedCircles, Lines, Rays };
enum class LineFillAnchor : int { Center, TopLeft, TopRight, BottomLeft, BottomRight };

// Lengths are inches.
struct CZR_VyrnLineFill : EffectRecord<CZR_VyrnLineFill> {
  LineFillKind kind = LineFillKind::Lines;
  double angle = 0;  // degrees; of rays, from one to the next
  double spacing = 0.05;
  std::int64_t passes = 0;  // further sets of lines, spread over half a turn
  bool alternate = true, keepOutline = false;
  LineFillAnchor anchor = LineFillAnchor::TopLeft;  // of circles and rays
  Point anchorOffset{};
  double startSpacing = 0.05, growth = 30, gradientLength = 0;  // of the graduated kinds; the growth in percent
  double ra = 15;                                               // comes with files, and is only kept

  EffectLook GetLook() const override { return EffectLook::Lines; }
  double GetWork(const CZR_VyrnObject& source) const override;
  void PrepareOwner(
      CZR_VyrnObject& owner) const override;  // its fill goes; without a stroke it gets one of that colour
  bool operator==(const CZR_VyrnLineFill&) const = default;

 protected:
  ObjectPtr BuildOn(const CZR_VyrnObject& outline, const CZR_VyrnObject& source) const override;
};
