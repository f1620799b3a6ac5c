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

  bool OnDoubleClick(const ToolEvent& event) override;  // on a segment: adds a node
  bool OnKeyDown(const KeyEvent& event) override;
  bool OnCommand(Code command) override;
  void Deactivate() override;
  void OnRefresh() override;
  void OnMouseLeave() override { m_mark.reset(); }
  void DrawOverlay(CZR_DrawContext& context) const override;

 private:
  // A drag of the selected nodes, or of a segment.
  struct Pull {
    std::uint64_t stamp;  // the page's stamp: after a change, the page may have other nodes
    Point grabbed;        // inches: the node, or the pointer on the segment
    std::optional<PathSegment> segment;
    bool makesCusps;  // Option was held at the press: the two handles of a node no longer move together
    Point travel{};   // inches

    std::vector<ObjectPtr> copies{};  // empty until the first move
    CZR_VyrnNodeSelection copiedNodes{};
    std::optional<CZR_VyrnSegmentDrag> copiedSegment{};
  };

  bool OnPress(const ToolEvent& event) override;
  void OnDrag(const ToolEvent& event) override;
  void OnHover(const ToolEvent& event) override;
  void Apply(CZR_VyrnPage& page) override;
  void OnEnd() override;
  bool EscapeApplies() const override { return m_pull != nullptr; }

  CZR_VyrnToolUI_Draw* GetPenBelow() const;  // null: the user has chosen this tool; else a key holds it over the pen
  std::optional<CZR_VyrnNodeHit> FindHit(Point inches) const;
  void Pick(const CZR_VyrnNodeHit& hit);  // at a press: other selected nodes may stay so, to be dragged, too
  void PickAlone(CZR_VyrnPage& page);  // at the release, if nothing was dragged: only the clicked node stays selected
  void CopyOutlines();
  void SelectInBand(CZR_VyrnPage& page) const;
  void DrawAllNodes(CZR_DrawContext& context) const;

  std::unique_ptr<Pull> m_pull{};  // null: no nodes are dragged
  std::optional<NodeMark> m_mark{};
  mutable OverlayPicture m_nodes{};  // the nodes of all selected objects
};
