// A swatch of the colour picker. Those of a grid are one stop of Tab: the arrows lead from box to box, and Space
// clicks.
#pragma once

#include <span>

#include "ui/color/Swatch.h"

class ColorBox : public Swatch {
 public:
  static void Arrange(std::span<ColorBox> grid, long columns);  // call it before the boxes are attached

  bool WantsFocus() const override { return this == m_grid.data(); }
  bool OnKeyDown(const KeyEvent& event) override;

 private:
  std::span<ColorBox> m_grid{this, 1};
  long m_columns = 1;
};
