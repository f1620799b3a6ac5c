// A tool that only collects points from a press to a release, and changes the page after that.
#pragma once

#include "canvas/VyrnDragState.h"
#include "canvas/VyrnToolUI.h"
#include "tools/NodeFeedback.h"

class MatGeometry;
struct ToolSettings;

class DragTool : public CZR_VyrnToolUI {
 public:
  using CZR_VyrnToolUI::CZR_VyrnToolUI;

  bool OnMouseDown(const ToolEvent& event) final;
  bool OnMouseDragged(const ToolEvent& event) final;
  bool OnMouseUp(const ToolEvent& event) final;
  bool Cancel() override { return End(EscapeApplies()); }
  void Interrupt() final { End(false); }
  void OnMouseLeave() override { m_snapper.Forget(); }
  void OnSuspend() override { m_snapper.Forget(); }

 protected:
  virtual bool OnPress(const ToolEvent&) { return true; }  // false: no drag begins
  virtual void OnDrag(const ToolEvent& event) { GetDrag().current = event.doc; }
  virtual void OnHover(const ToolEvent&) {}
  virtual void Apply(CZR_VyrnPage&) {}  // changes the page: the drag is over, but its points are still there
  virtual void OnEnd() {}               // after Apply, or instead of it
  virtual bool EscapeApplies() const { return false; }
  virtual bool Snaps() const { return false; }  // true: all these calls get the point to which the pointer has snapped

  bool IsDragging() const { return GetDrag().GetKind() == CZR_VyrnDragState::OfTool; }
  CZR_VyrnDragState& GetDrag() const;
  const MatGeometry& GetGeometry() const;
  double GetLength(double ToolSettings::*setting) const;  // inches, even if the tool's options show another unit
  bool IsHeld(unsigned modifier) const { return m_last.modifiers & modifier; }  // at the last press, move or release

  // Spans a box from the press to the pointer. While the space bar is held, the box is moved as it is.
  void StretchBand(const ToolEvent& event) const;
  CZR_DoubleRect GetBand() const;  // inches
  void DrawBand(CZR_DrawContext& context) const;

  PointSnapper m_snapper{};

 private:
  bool End(bool applies);
  ToolEvent Snap(const ToolEvent& event);

  ToolEvent m_last{};
};
