// The pen: draws a path anchor by anchor, each a step in the history.
//
// The page holds only finished segments. The first anchor, until a second one makes a path of it, and the segment to
// the pointer belong to the pen.
#pragma once

#include <functional>

#include "document/picking/NodePicking.h"
#include "tools/DragTool.h"
#include "tools/NodeFeedback.h"

class CZR_VyrnToolUI_Draw : public DragTool {
 public:
  using DragTool::DragTool;

  bool OnDoubleClick(const ToolEvent&) override { return true; }
  bool OnKeyDown(const KeyEvent& event) override;
  bool OnCommand(Code command) override;  // changes the type of the last node, or undoes the first anchor
  bool GoesOnAfter(Code command) const override;
  bool Cancel() override;
  void Deactivate() override;  // finishes the path
  void OnMouseLeave() override { m_aim.reset(); }
  void OnSuspend() override;
  void DrawOverlay(CZR_DrawContext& context) const override;

  CZR_VyrnObject* GetDrawnObject() const;  // null: the pen is not drawing, or has only the first anchor

  struct Anchor {
    Point at, handle;  // units; the handle of the segment that follows
  };

 private:
  // The path that the pen draws. It is remembered when the path is closed or undone: undo and redo can bring it back.
  struct Drawn {
    std::int64_t id = -1;
    std::size_t path = 0;
    bool atStart = false;  // true: the path grows from its first node
    bool isNew = true;
  };
  // What a press would do.
  enum class Action {
    Begin,        // a new path
    BeginOnPath,  // also a new path; with Option held, the press would edit the path that lies there
    TakeUp,       // an open path goes on from its end
    Add,          // an anchor to the path that is drawn, as all below
    Close,
    MakeCusp,
    Remove,
    Insert
  };
  struct Aim {
    Action action;
    Point at;  // units
    std::int64_t object = -1;
    std::optional<NodeMark> mark{};
  };

  bool OnPress(const ToolEvent& event) override;
  void OnDrag(const ToolEvent& event) override;
  void OnHover(const ToolEvent& event) override;
  void Apply(CZR_VyrnPage& page) override;
  void OnEnd() override { m_placed.reset(); }

  CZR_VyrnPath* GetPath() const;         // null: the path has gone, or is closed
  std::optional<Anchor> GetEnd() const;  // the anchor from which the next segment starts; none: the pen is not drawing
  bool IsConstrained() const;
  std::optional<CZR_VyrnNodeHit> TakeAim(const ToolEvent& event);  // gives what the press would change
  std::optional<CZR_VyrnNodeHit> AimWhileDrawing(const ToolEvent& event, const Anchor& end);
  Action GetActionOn(const CZR_VyrnPathPoint& node) const;  // a node of the path that the pen draws
  void TakeUp(CZR_VyrnObject& object, const CZR_VyrnPathPoint& end);
  void EditHit(const CZR_VyrnNodeHit& hit);
  void EditEnd(const std::function<void(CZR_VyrnPathList&)>& edit);  // the outline's pen node is the end of the path
  void SetEndType(NodeType type);
  void MoveEnd(Point by);
  void DrawNextSegment(CZR_DrawContext& context, const Anchor& end) const;
  void AddFirstSegment(CZR_VyrnPage& page, const Anchor& from, const Anchor& to);

  std::optional<Drawn> m_drawn{};
  std::optional<Anchor> m_first{};   // where drawing began or went on, with the handle that was pulled out there
  std::optional<Anchor> m_placed{};  // the anchor of a press, until the release
  std::optional<Aim> m_aim{};
};
