// The tools whose frame is shaped by its handles, or moved as a whole.
#pragma once

#include <optional>

#include "canvas/render/Overlay.h"
#include "document/objects/ObjectPtr.h"
#include "geometry/Projective.h"
#include "tools/DragTool.h"

class HandleTool : public DragTool {
 public:
  using DragTool::DragTool;
  void OnMouseLeave() override { m_handles.active = 0; }

 protected:
  virtual std::vector<Point> GetHandles() const = 0;  // inches; none without a frame
  void OnHover(const ToolEvent& event) override;      // finds the active one

  Handles m_handles{};
};

// Return keeps what lies in the frame.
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

  std::optional<CZR_DoubleRect> m_frame{}, m_pressed{};  // inches; as it is, and as it was at the press
};

// The selection follows the corners of its box in perspective. All drags in a row are one step in the history: each
// takes the last one back, and starts from the same objects.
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
    CZR_DoubleRect box, used;  // units: the selection's, and that of its nodes
    Quadrilateral corners;     // inches
    ObjectPtr outlines;        // their originals are as the objects were
    std::vector<std::int64_t> selected{};
    std::uint64_t stamp = 0;                    // of the page: with another, or another selection, the run is over
    const CZR_UndoAction_Vyrn* step = nullptr;  // of the history, made by the run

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
  std::optional<Quadrilateral> m_dragged{};  // the corners; none: a rubber band, or no drag
  std::int64_t m_hovered = -1;
  mutable HoverPicture m_hoverPicture{};
};
