// The selection tool: selects objects, and moves, scales, turns and skews them. The objects follow the pointer; if they
// take too long to draw, only their outlines do.
#pragma once

#include <optional>

#include "canvas/Grips.h"
#include "canvas/VyrnToolUI.h"

class CZR_VyrnObject;
class CZR_VyrnPage;

class CZR_VyrnToolUI_Arrow : public CZR_VyrnToolUI {
 public:
  using CZR_VyrnToolUI::CZR_VyrnToolUI;

  bool OnMouseDown(const ToolEvent& event) override;
  bool OnMouseDragged(const ToolEvent& event) override;
  bool OnMouseUp(const ToolEvent& event) override;
  void OnRightMouseDown(const ToolEvent& event) override;  // selects the object there
  // On a text, the text's tool goes on; in a drawing, selects a part.
  bool OnDoubleClick(const ToolEvent& event) override;
  bool OnKeyDown(const KeyEvent& event) override;
  bool Cancel() override;  // Escape keeps what a rubber band encloses
  void Deactivate() override { OnMouseLeave(); }
  void OnMouseLeave() override;
  void DrawOverlay(CZR_DrawContext& context) const override;

 private:
  enum class Shown { Outlines, Objects, Copies };  // what follows the pointer
  struct Drag {
    GripAction action;
    bool canCopy;  // while Option is held, copies are moved
    Point press;   // in the view
    TransformTracking tracking;
    std::vector<Point> outline;  // units, a polygon around all that is turned
    std::unique_ptr<DragPicture> picture;
    bool areQuicklyDrawn;
    std::optional<TrackedStep> step{};  // none: the pointer has not moved yet
    bool adds = false;                  // the press has selected the object: the release does not deselect it
    Shown shown = Shown::Outlines;
  };

  CZR_VyrnObject* FindPart(Point inches) const;  // also one inside an imported drawing
  CZR_VyrnObject* FindObject(Point inches) const;
  void SelectPart(Point inches);
  double GetReach() const;  // how far from an object a click finds it: five points on the screen, in units
  void ClickSelected(const ToolEvent& event);
  std::optional<GripHit> FindGrip(Point view) const;
  unsigned GetModifiers(const ToolEvent& event) const;
  bool PressGrip(const ToolEvent& event);
  void BeginDrag(const ToolEvent& event, const GripAction& action, bool canCopy);
  void Transform(const ToolEvent& event);
  void ShowStep(unsigned modifiers);
  void ShowCopies();
  void PutBack();
  void StretchRubberBand(const ToolEvent& event);
  void SelectInRubberBand(unsigned modifiers);
  void Hover(const ToolEvent& event);
  void ShowNumbers(const TrackedStep& step) const;
  void EndDrag();

  std::optional<Drag> m_drag;
  std::int64_t m_hovered = -1;  // the object below the pointer
  mutable HoverPicture m_hoverPicture{};
};
