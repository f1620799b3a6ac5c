// A swatch whose click, or Space, runs the colour picker; after OK the dialog gets the button's code. If it follows,
// also for each colour that is tried, and for the old one after Cancel.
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
  std::optional<CZR_Rect> beside{};               // what shows the colour now, on the screen
  std::function<void(const CZR_Color&)> tried{};  // told of each colour on the way, to show it at once
  bool keepsMode = false;  // for fills and strokes: it opens in the mode in which the last one of them was picked
};
std::optional<CZR_Color> ZR_PickColor(const CZR_Color& start, const ColorPicking& how = {});  // none: cancelled

// Of the current project, the most frequent first: the picker offers them. The main window fills it in.
std::function<std::vector<CZR_Color>()>& ZR_ProjectColors();
