// The drag that is under way on the mat, with its edit: one step in the history, or none when nothing has changed.
#pragma once

#include <memory>

#include "document/undo/EditScope.h"
#include "geometry/Point.h"

class CZR_VyrnDragState {
 public:
  // What is being dragged. FirstGrip and the seven numbers after it stand for the eight grips, and FirstGrip also for
  // moving objects. All other numbers only have to differ, with those of guide lines at the end.
  enum Kind : int {
    None = 0,
    RubberBand = 1,
    FirstGrip = 2,
    Letters = 12,
    OfTool = 25,  // the tool itself knows what
    NewHorizontalGuide = 27,
    NewVerticalGuide,
    HorizontalGuide,
    VerticalGuide
  };

  // Opens a drag. Its edit is made after the last drag has ended: inside another edit it would be no step of its own.
  void Begin(int kind, std::unique_ptr<EditScope> edit, Point start);
  void Commit();  // hands the edit to the history
  void Cancel();  // puts back what it has changed
  void End();     // as Cancel, unless the edit was committed

  bool IsDragging() const { return m_isDragging; }
  int GetKind() const { return m_kind; }
  // While the selection is dragged, the rulers mark its extent. For no known reason they do not for the last grip, the
  // one at the left.
  bool IsSelectionDrag() const { return m_kind >= FirstGrip && m_kind <= 8; }

  Point start{}, current{};  // inches; the start stays known until the next press

 private:
  int m_kind = None;
  bool m_isDragging = false;
  std::unique_ptr<EditScope> m_edit;
};
