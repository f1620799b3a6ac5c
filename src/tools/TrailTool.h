// The tools that follow the pointer freely: lasso, pencil, brush and eraser.
#pragma once

#include <optional>

#include "canvas/render/OverlayPicture.h"
#include "document/objects/ObjectPtr.h"
#include "tools/DragTool.h"
#include "tools/Trail.h"

class TrailTool : public DragTool {
 public:
  using DragTool::DragTool;
  void DrawOverlay(CZR_DrawContext& context) const override;

 protected:
  bool OnPress(const ToolEvent& event) override;
  void OnDrag(const ToolEvent& event) override;
  void OnEnd() override;
  // Draws a new piece of the trail, which begins where the last one ended; what is drawn stays. The
  // context is in view points.
  virtual void DrawPiece(CZR_DrawContext& context, std::span<const Point> piece) const = 0;

  std::vector<Point> m_trail{};  // units

 private:
  mutable OverlayPicture m_picture{};
  mutable std::size_t m_drawn = 0;  // points of the trail that are in the picture
};

class CZR_VyrnToolUI_SelectLasso : public TrailTool {
 public:
  using TrailTool::TrailTool;

 private:
  void DrawPiece(CZR_DrawContext& context, std::span<const Point> piece) const override;
  void Apply(CZR_VyrnPage& page) override;  // Shift: also objects that the loop only touches
  bool EscapeApplies() const override { return true; }
};

class CZR_VyrnToolUI_DrawFreehand : public TrailTool {
 public:
  using TrailTool::TrailTool;

 private:
  void DrawPiece(CZR_DrawContext& context, std::span<const Point> piece) const override;
  void Apply(CZR_VyrnPage& page) override;
};

// The brush. The outline of its tip follows the pointer.
class CZR_VyrnToolUI_DrawBrush : public TrailTool {
 public:
  using TrailTool::TrailTool;
  void Deactivate() override { OnMouseLeave(); }
  void OnMouseLeave() override { m_pointer.reset(); }
  void DrawOverlay(CZR_DrawContext& context) const override;

 protected:
  virtual Tip GetTip() const;
  virtual void UseArea(CZR_VyrnPage& page, ObjectPtr area);
  void DrawPiece(CZR_DrawContext& context, std::span<const Point> piece) const override;
  void AddSweep(CZR_DrawContext& context, std::span<const Point> piece) const;

 private:
  void OnHover(const ToolEvent& event) override;
  void Apply(CZR_VyrnPage& page) override;

  std::optional<Point> m_pointer{};  // inches
};

class CZR_VyrnToolUI_Erase : public CZR_VyrnToolUI_DrawBrush {
 public:
  using CZR_VyrnToolUI_DrawBrush::CZR_VyrnToolUI_DrawBrush;

 private:
  Tip GetTip() const override;
  void UseArea(CZR_VyrnPage& page, ObjectPtr area) override;
  void DrawPiece(CZR_DrawContext& context, std::span<const Point> piece) const override;
};
