// What a plot file says of its pen, and how it counts.
#pragma once

struct PlotOptions {
  enum class Origin : int { TopLeft, TopRight, BottomLeft, BottomRight };  // of the mat; the numbers rise away from it
  enum class Resolution : int { Low, Normal, High };
  using enum Origin;
  using enum Resolution;

  double units = 1016;  // an inch; a whole number, like the velocity
  double penWidth = 0.35, penVelocity = 32;
  Origin origin = BottomLeft;  // as plotters count: from another corner, most programs show a mirror image
  Resolution resolution = Normal;
};
