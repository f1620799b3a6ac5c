// The node tool: selects nodes, and moves them, their handles, and the segments between them. While it drags, the
// objects stay as they are, and copies of their outlines follow the pointer.
#pragma once

#include "canvas/render/OverlayPicture.h"
#include "document/objects/ObjectPtr.h"
#include "document/picking/NodePicking.h"
#include "document/selection/VyrnNodeSelection.h"
#include "geometry/VyrnSegmentDrag.h"
#include "tools/DragTool.h"
#include "tools/NodeFeedback.h"

class CZR_VyrnToolUI_Draw;

class CZR_VyrnToolUI_ArrowNode : public DragTool {
 public:
  using DragTool::DragTool;

  bool OnDoubleClick(const ToolEvent& event) override;  // on a segment: a new node
  bool OnKeyDown(const KeyEvent& event) override;
  bool OnCommand(Code command) override;
  void Deactivate() override;
  void OnRefresh() override;
  void OnMouseLeave() override { m_mark.reset(); }
  void DrawOverlay(CZR_DrawContext& context) const override;

 private:
  // Of the selected nodes, or of a segment.
  struct Pull {
    std::uint64_t stamp;  // of the page: its nodes are the same only as long
    Point grabbed;        // inches: the node, or the pointer on the segment
    std::optional<PathSegment> segment;
    bool makesCusps;
    Point travel{};  // inches

    std::vector<ObjectPtr> copies{};  // from the first move on
    CZR_VyrnNodeSelection copiedNodes{};
    std::optional<CZR_VyrnSegmentDrag> copiedSegment{};
  };

  bool OnPress(const ToolEvent& event) override;
  void OnDrag(const ToolEvent& event) override;
  void OnHover(const ToolEvent& event) override;
  void Apply(CZR_VyrnPage& page) override;
  void OnEnd() override;
  bool EscapeApplies() const override { return m_pull != nullptr; }

  CZR_VyrnToolUI_Draw* GetPenBelow() const;  // null: the user has chosen this tool itself
  std::optional<CZR_VyrnNodeHit> FindHit(Point inches) const;
  void Pick(const CZR_VyrnNodeHit& hit);
  void PickAlone(CZR_VyrnPage& page);
  void CopyOutlines();
  void SelectInBand(CZR_VyrnPage& page) const;
  void DrawAllNodes(CZR_DrawContext& context) const;

  std::unique_ptr<Pull> m_pull{};  // null: a rubber band, or no drag
  std::optional<NodeMark> m_mark{};
  mutable OverlayPicture m_nodes{};  // of all that is selected
};
