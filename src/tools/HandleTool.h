// The tools with a frame that the user shapes by its handles, or moves as a whole.
#pragma once

#include <optional>

#include "canvas/render/Overlay.h"
#include "document/objects/ObjectPtr.h"
#include "geometry/Projective.h"
#include "tools/DragTool.h"

class CZR_UndoAction_Vyrn;

class HandleTool : public DragTool {
 public:
  using DragTool::DragTool;
  void OnMouseLeave() override { m_handles.active = 0; }

 protected:
  virtual std::vector<Point> GetHandles() const = 0;  // inches; empty: there is no frame
  void OnHover(const ToolEvent& event) override;      // makes the handle below the pointer the active one

  Handles m_handles{};  // active: its place in GetHandles, from 1 on; 0: none
};

// Crops to a frame: Return keeps what lies in it.
class CZR_VyrnToolUI_Crop : public HandleTool {
 public:
  using HandleTool::HandleTool;
  bool OnKeyDown(const KeyEvent& event) override;
  bool Cancel() override;
  void Deactivate() override { m_frame.reset(); }
  void DrawOverlay(CZR_DrawContext& context) const override;

 private:
  std::vector<Point> GetHandles() const override;
  bool OnPress(const ToolEvent& event) override;
  void OnDrag(const ToolEvent& event) override;
  void Crop(CZR_VyrnPage& page, const CZR_DoubleRect& frame) const;

  std::optional<CZR_DoubleRect> m_frame{}, m_pressed{};  // inches; the frame now, and at the press
};

// Distorts the selection in perspective, by the corners of its box. All drags in a row are one step in the history:
// each undoes the last one, and starts from the same objects.
class CZR_VyrnToolUI_Distort : public HandleTool {
 public:
  using HandleTool::HandleTool;
  bool OnKeyDown(const KeyEvent& event) override;
  void Deactivate() override;
  void OnRefresh() override;
  void OnMouseLeave() override;
  void DrawOverlay(CZR_DrawContext& context) const override;

 private:
  struct Run {
    CZR_DoubleRect box;     // units: the selection's, whose corners are dragged
    CZR_DoubleRect reach;   // units: around all that is distorted, as handles that lie beyond the box
    Quadrilateral corners;  // inches
    ObjectPtr outlines;     // the objects' outlines, which follow a dragged corner
    std::vector<std::int64_t> selected{};
    std::uint64_t stamp = 0;                    // the page's: another page or selection ends the run
    const CZR_UndoAction_Vyrn* step = nullptr;  // the run's step in the history

    std::optional<CZR_Matrix> GetMap(const Quadrilateral& inches) const;
  };

  std::vector<Point> GetHandles() const override;
  bool OnPress(const ToolEvent& event) override;
  void OnDrag(const ToolEvent& event) override;
  void OnHover(const ToolEvent& event) override;
  void Apply(CZR_VyrnPage& page) override;
  void OnEnd() override;
  bool EscapeApplies() const override { return true; }
  CZR_VyrnObject* FindObject(Point inches) const;
  bool BeginShaping();
  void MoveCorner(Point to);
  void Distort(CZR_VyrnPage& page);

  std::optional<Run> m_run{};
  std::optional<Quadrilateral> m_dragged{};  // the corners; none: no corner is dragged
  std::int64_t m_hovered = -1;
  mutable HoverPicture m_hoverPicture{};
};
