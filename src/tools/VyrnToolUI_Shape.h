// What all tools that draw a shape share: its outline follows the pointer, and at the end it becomes an object.
#pragma once

#include <optional>

#include "document/style/VyrnObjectStyle.h"
#include "geometry/VyrnPathList.h"
#include "tools/DragTool.h"

class CZR_UndoAction_Vyrn;

struct ShapeDrag {
  Point from, to;  // units
  bool hasShift = false;
  bool isFinal = false;  // false: the shape is only shown, while the user drags

  CZR_DoubleRect GetBox(bool isSquare = false) const;  // a square, also with Shift, grows from the top left corner
};

class ShapeTool : public DragTool {
 public:
  using DragTool::DragTool;

  bool GoesOnAfter(Code command) const override { return command == kSideBarEdit; }
  void Deactivate() override;
  void ApplyOptions() override;  // to the shape that was drawn last
  // Called when the user has typed a width or a height, which `edit` gives to the selection; false: nothing has
  // changed. The round corners of the shape that was drawn last keep their radius.
  void Resize(const std::function<bool()>& edit) override;
  void DrawOverlay(CZR_DrawContext& context) const override;

 protected:
  virtual void AddOutline(CZR_VyrnPathList& outline, const ShapeDrag& drag) const = 0;
  virtual void ApplyLook(CZR_VyrnObject& shape, const CZR_VyrnObjectStyle& look) const;
  virtual std::optional<Point> GetClickSize() const { return {}; }  // units; none: a click draws nothing
  // True: the shape keeps its proportions when a width is typed, as a star does.
  virtual bool IsRegular() const { return false; }

 private:
  bool OnPress(const ToolEvent& event) override;
  void OnDrag(const ToolEvent& event) override;
  void Apply(CZR_VyrnPage& page) override;
  void OnEnd() override { m_drag.reset(); }
  bool EscapeApplies() const override { return true; }
  bool Snaps() const override { return true; }

  CZR_VyrnObject* FindLast() const;  // null: the last shape was undone or deleted
  void FollowLast(const CZR_VyrnObject& shape);
  void SetOutline(CZR_VyrnObject& shape, const CZR_VyrnPathList& outline);

  std::optional<ShapeDrag> m_drag{};  // none: the pointer has hardly moved
  std::int64_t m_last = -1;
  ShapeDrag m_lastDrag{};
  // Units: the box of the last shape's outline, without a shadow.
  CZR_DoubleRect m_lastBox{};
  // The page's stamp after the last step that options have made, and that step.
  std::pair<std::uint64_t, const CZR_UndoAction_Vyrn*> m_changed{};
};
