// The tools that are dragged along a straight line.
#pragma once

#include <optional>

#include "tools/DragTool.h"

class LineTool : public DragTool {
 public:
  using DragTool::DragTool;
  void DrawOverlay(CZR_DrawContext& context) const override;

 protected:
  bool OnPress(const ToolEvent& event) override;
  void OnDrag(const ToolEvent& event) override;  // Shift: in the nearest of eight directions
  void OnEnd() override;
  virtual unsigned GetColor() const { return 0xFF0000; }  // blue
};

// The knife: an object that the line meets is cut all the way through, even where the line ends inside it.
class CZR_VyrnToolUI_Cut : public LineTool {
 public:
  using LineTool::LineTool;

 private:
  void Apply(CZR_VyrnPage& page) override;
  bool EscapeApplies() const override { return true; }
  unsigned GetColor() const override { return 0x0000FF; }  // red
};

// Lays a bridge across the objects that the line meets, so that the middle of a letter stays in the stencil.
class CZR_VyrnToolUI_StencilBridge : public LineTool {
 public:
  using LineTool::LineTool;
  void DrawOverlay(CZR_DrawContext& context) const override;

 private:
  void Apply(CZR_VyrnPage& page) override;
};

// Lays the gradients of the selected objects along the line.
class CZR_VyrnToolUI_Gradient : public LineTool {
 public:
  using LineTool::LineTool;

 private:
  void OnDrag(const ToolEvent& event) override { DragTool::OnDrag(event); }  // Shift has never had a meaning here
  void Apply(CZR_VyrnPage& page) override;
  bool EscapeApplies() const override { return true; }
};

// Measures the line, which the footer tells.
class CZR_VyrnToolUI_Ruler : public LineTool {
 public:
  using LineTool::LineTool;
  // The line stays after each command. 0 is none: another page or document is shown.
  bool GoesOnAfter(Code command) const override { return command != 0; }
  void Deactivate() override;
  void DrawOverlay(CZR_DrawContext& context) const override;

  struct Line {
    Point from, to;  // inches
  };
  const std::optional<Line>& GetMeasured() const { return m_measured; }  // the last line

 private:
  void OnDrag(const ToolEvent& event) override;
  bool Snaps() const override { return true; }

  std::optional<Line> m_measured{};
};
