// The drag that is under way on the mat.
#pragma once

#include "geometry/Point.h"

class CZR_VyrnDragState {
 public:
  enum Kind {
    None,
    RubberBand,
    Selection,  // the selected objects, by themselves or by a grip
    Letters,
    OfTool,  // the tool itself knows what
    // These come last: see GuideDrag. Guide lines are no part of the history.
    NewHorizontalGuide,
    NewVerticalGuide,
    HorizontalGuide,
    VerticalGuide
  };

  void Begin(Kind kind, Point from) {
    m_kind = kind;
    start = current = from;
  }
  void End() { m_kind = None; }

  bool IsDragging() const { return m_kind != None; }
  Kind GetKind() const { return m_kind; }

  Point start{}, current{};  // inches; the start stays known until the next press

 private:
  Kind m_kind = None;
};
