// A drawing larger than its view. In the layout: a QScrollArea, and in it the self-drawn widget.
#pragma once

#include "ui/controls/Control.h"

using CZR_ControlScrollView = CZR_Control;  // the frame with its scroll bars; the content inside does the scrolling

// A drawing in a scroll area. It always fills the visible part at least: OnSize is called when that grows or shrinks.
class CZR_ControlScrollViewContent : public CZR_Control, public ViewClient {
 public:
  void SetContentSize(long width, long height) { m_impl.SetContentSize(width, height); }
  void ScrollTo(long x, long y) { m_impl.ScrollTo(x, y); }  // no further than the content goes
  CZR_Rect GetVisibleRect() const { return m_impl.GetVisibleRect(); }

  bool OnWheel(const MouseEvent& event) override;  // scrolls; with Shift sideways
};
