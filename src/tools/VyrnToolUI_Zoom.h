// The tools that change only what is seen of the mat.
#pragma once

#include "tools/DragTool.h"

class CZR_VyrnToolUI_Zoom : public DragTool {
 public:
  using DragTool::DragTool;
  void DrawOverlay(CZR_DrawContext& context) const override;

 private:
  void OnDrag(const ToolEvent& event) override;
  void Apply(CZR_VyrnPage& page) override;
  void OnEnd() override { m_hasFrame = false; }

  bool m_hasFrame = false;  // false: the press may still become a click
};

class CZR_VyrnToolUI_ZoomOut : public CZR_VyrnToolUI {
 public:
  using CZR_VyrnToolUI::CZR_VyrnToolUI;
  bool OnMouseDown(const ToolEvent& event) override;
};

class CZR_VyrnToolUI_Hand : public DragTool {
 public:
  using DragTool::DragTool;

 private:
  bool OnPress(const ToolEvent& event) override;
  void OnDrag(const ToolEvent& event) override;

  Point m_grabbed{};  // the place that follows the pointer, in points on the screen from the canvas's top left
};
