// Line fill: strokes for a pen or a blade that replace the fill of a shape.
#pragma once

#include "generators/GeneratedEffect.h"

enum class LineFillKind : int { Contours, GraduatedLines, GraduatedCircles, Lines, Rays };
enum class LineFillAnchor : int { Center, TopLeft, TopRight, BottomLeft, BottomRight };

// Lengths are inches.
struct CZR_VyrnLineFill : EffectRecord<CZR_VyrnLineFill> {
  LineFillKind kind = LineFillKind::Lines;
  double angle = 0;  // degrees; for rays, from each ray to the next
  double spacing = 0.05;
  std::int64_t passes = 0;  // more sets of lines, at angles spread over half a turn
  bool alternate = true;    // every other line runs back, so that the pen has a shorter way
  bool keepOutline = false;
  LineFillAnchor anchor = LineFillAnchor::TopLeft;  // for circles and rays
  Point anchorOffset{};
  // For the graduated kinds: the first gap; how much gaps widen, in percent (0: all are alike); and the length over
  // which lines or circles are spread (0: there is only the first).
  double startSpacing = 0.05, growth = 30, gradientLength = 0;
  double ra = 15;  // has no effect, but files keep it

  EffectLook GetLook() const override { return EffectLook::Lines; }
  double GetWork(const CZR_VyrnObject& source) const override;
  // Removes the object's fill. Without a stroke, it gets one in the fill's colour.
  void PrepareOwner(CZR_VyrnObject& owner) const override;
  bool operator==(const CZR_VyrnLineFill&) const = default;

 protected:
  ObjectPtr BuildOn(const CZR_VyrnObject& outline, const CZR_VyrnObject& source) const override;
};
