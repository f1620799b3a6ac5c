// What all tools that draw a shape share: its outline follows the pointer, and at the end it becomes an object.
#pragma once

#include "canvas/VyrnToolUI.h"
#include "document/objects/VyrnObjectShape.h"

class ShapeTool : public CZR_VyrnToolUI {
 public:
  using CZR_VyrnToolUI::CZR_VyrnToolUI;

  bool OnMouseDown(const ToolEvent& event) override;
  bool OnMouseDragged(const ToolEvent& event) override;
  bool OnMouseUp(const ToolEvent& event) override;
  bool Cancel() override;  // the shape stays as it is then
  void Deactivate() override { m_last = -1; }
  void DrawOverlay(CZR_DrawContext& context) const override;

 protected:
  // Between the corners of a box, in units.
  virtual void AddOutline(CZR_VyrnPathList& outline, const CZR_DoubleRect& box) const = 0;
  void RebuildLast();  // the shape drawn last, with other options

 private:
  bool IsDrawing() const;
  void Finish();

  std::unique_ptr<CZR_VyrnObjectShape> m_shape;  // null: the pointer has hardly moved
  CZR_DoubleRect m_box{};                        // inches
  std::int64_t m_last = -1;
  CZR_DoubleRect m_lastBox{};
};
