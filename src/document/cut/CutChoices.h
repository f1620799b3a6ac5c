// What is ticked for the work on one document, whatever cutter does it. Another document begins without.
#pragma once

struct CutChoices {
  bool onlySelected = false;
  bool mirrorX = false, mirrorY = false;  // along the page's x and y

  friend bool operator==(const CutChoices&, const CutChoices&) = default;
};

// A round piece that a laser turns: the mat is as high as it is around. Projects keep it. Inches.
struct RotaryPiece {
  double diameter = 1, offset = 0;

  friend bool operator==(const RotaryPiece&, const RotaryPiece&) = default;
};
