#include "ui/controls/ControlScrollView.h"

#include <cmath>

bool CZR_ControlScrollViewContent::OnWheel(const MouseEvent& event) {
  constexpr double kStep = 60;
  const long distance = std::lround(event.wheel * kStep);
  const CZR_Rect visible = GetVisibleRect();
  const bool isSideways = event.modifiers & kShift;
  ScrollTo(visible.left - (isSideways ? distance : 0), visible.top - (isSideways ? 0 : distance));
  return isSideways || GetVisibleRect().top != visible.top;
}
