// How a page goes out. One record serves the windows that ask for it, and the renderer.
#pragma once

#include <optional>
#include <vector>

#include "core/color/Color.h"
#include "geometry/Point.h"

class CZR_VyrnObject;

struct DropShadow {
  CZR_Color color{};
  Point offset{0.1, 0.1};  // inches, in the picture's directions
  double opacity = 0.5;
  double blur = 5;  // the standard deviation, in the picture's pixels
  // True: each object's shadow falls on the objects behind it; false: all shadows lie behind all objects.
  bool perLayer = false;
};

struct CZR_VyrnImageExportOptions {
  long dpi = 72;
  bool wantsRegMarks = false;
  bool designSpace = false;  // SVG: in the form that design-space programs read
  bool cutContour = false;   // PDF: cut lines in a spot colour
  bool transparent = false;  // or on the background
  CZR_Color background{1.0, 1.0, 1.0};
  bool crop = false;  // to the objects and a border, not the whole page
  Point border{};     // inches
  bool hasShadow = false;
  DropShadow shadow{};

  // Not remembered.
  bool openPathsApart = true;  // open paths of filled objects are lines, as the mat shows them
  bool selectionOnly = false;
  // A horizontal mat is turned by a quarter, clockwise, onto a printer's paper.
  bool turnsMat = false;
  bool outlinesOnly = false;                      // thin and black
  std::optional<CZR_DoubleRect> clip{};           // inches: without crop, only this part of the page
  std::vector<const CZR_VyrnObject*> regMarks{};  // drawn above the page's objects; the caller keeps them
};
