// A swatch whose click, or Space, runs the colour picker; after OK the dialog gets the button's code. After
// FollowPicker it also gets it for each colour that is tried in the picker, and for the old one after Cancel.
#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "ui/color/Swatch.h"

class CZR_ControlColorButton : public Swatch {
 public:
  bool WantsFocus() const override { return true; }
  void FollowPicker() { m_follows = true; }

 protected:
  void OnClick() override;

 private:
  void Take(const CZR_Color& color);

  bool m_follows = false;
};

struct ColorPicking {
  std::optional<CZR_Rect> beside{};  // where the colour is shown now, on the screen: the picker opens beside it
  std::function<void(const CZR_Color&)> tried{};  // gets each colour that the user tries before OK, to show it at once
  bool keepsMode = false;  // for fills and strokes: the picker opens in the mode that was last used for one of them
  bool isMixed = false;    // several have other colors than the start: OK alone, without a choice, gives none
};
std::optional<CZR_Color> ZR_PickColor(const CZR_Color& start, const ColorPicking& how = {});  // none: cancelled

// The colours of the current project, the most frequent first, which the picker offers. The main
// window sets the function.
std::function<std::vector<CZR_Color>()>& ZR_ProjectColors();
