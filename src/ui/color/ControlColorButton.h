// A swatch whose click, or Space, runs the colour picker; after OK the dialog gets the button's code.
#pragma once

#include <optional>

#include "ui/color/Swatch.h"

class CZR_ControlColorButton : public Swatch {
 public:
  bool WantsFocus() const override { return true; }

 protected:
  void OnClick() override;
};

// None: cancelled. Fills and strokes open the picker in the mode in which the last one of them was picked.
enum class PickerStart { Rgb, LastMode };
std::optional<CZR_Color> ZR_PickColor(const CZR_Color& start, PickerStart mode = PickerStart::Rgb);
