// The pen and the coordinates of a plot file.
#pragma once

struct PlotOptions {
  enum class Origin : int { TopLeft, TopRight, BottomLeft, BottomRight };  // a corner of the mat; numbers rise from it
  enum class Resolution : int { Low, Normal, High };
  using enum Origin;
  using enum Resolution;

  double units = 1016;             // in an inch; a whole number, and so is the velocity
  double penWidth = 0.35;          // millimetres
  double penVelocity = 32;         // centimetres a second
  Origin origin = BottomLeft;      // as plotters count; with another corner, most programs show a mirror image
  Resolution resolution = Normal;  // of curves: the higher, the shorter are the lines that they become
};
