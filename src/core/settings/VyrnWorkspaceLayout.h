// How the user has arranged the windows, and the mat, under a name.
#pragma once

#include <array>
#include <vector>

#include "core/Unit.h"
#include "core/text/String.h"

namespace Text {
inline constexpr TextId kMyLayout{1152};
}  // namespace Text

struct WindowFrame {
  long x = 0, y = 0, width = 0, height = 0;
  friend bool operator==(const WindowFrame&, const WindowFrame&) = default;
};

struct CZR_VyrnWorkspaceLayout {
  enum Panel { Document, Position, Appearance, Style, Text, Layers, Hints, PanelCount };
  enum class Orientation { Horizontal, Vertical };
  struct PoppedOut {
    bool shown = false;  // as a window of its own
    WindowFrame frame{0, 0, 100, 100};
  };
  struct Split {                    // where a group of the side bar's panels begins
    long position = 0, height = 0;  // see ZR_MakeSplit; pixels
  };

  CZR_String name{Text::kMyLayout};  // case does not count
  Unit matUnits = Unit::Inch;
  Orientation matOrientation = Orientation::Vertical;
  long matWidth = 1200, matHeight = 1200;  // hundredths of an inch
  WindowFrame shapes{150, 100, 400, 300};
  bool shapesShown = false;
  WindowFrame main{50, 50, 400, 400};
  bool mainMaximised = false;
  std::vector<Split> splits{};
  std::array<PoppedOut, PanelCount> panels{};
};
