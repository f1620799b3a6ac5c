#include "tools/VyrnToolUI_ArrowNode.h"

#include <unordered_map>

#include "canvas/SelectionEdits.h"
#include "canvas/VyrnControlMatUI.h"
#include "canvas/render/Overlay.h"
#include "core/text/SharedTexts.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectMarkers.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObjectShape.h"
#include "document/selection/Editable.h"
#include "geometry/Boxes.h"
#include "tools/VyrnToolUI_Draw.h"
#include "tools/dialogs/VyrnObjectMoveDialog.h"
#include "ui/Arrows.h"
#include "workspace/CommandCodes.h"

namespace Text {
constexpr TextId kMoveNodes{4056}, kMoveSegment{4061};
}  // namespace Text

namespace {

void MoveNodes(CZR_VyrnPage& page, Point inches, bool makesCusps) {
  CZR_VyrnNodeSelection& nodes = page.GetSelection().GetNodes();
  ZR_EditOutlines(page.GetDocument(), Text::kMoveNodes, nodes.GetObjects(), [&] {
    if (makesCusps) nodes.MakeCusp();
    nodes.MoveNodes(inches.x, inches.y);
  });
}

}  // namespace

CZR_VyrnToolUI_Draw* CZR_VyrnToolUI_ArrowNode::GetPenBelow() const {
  return dynamic_cast<CZR_VyrnToolUI_Draw*>(m_mat.GetTools().GetChosen());
}

std::optional<CZR_VyrnNodeHit> CZR_VyrnToolUI_ArrowNode::FindHit(Point inches) const {
  const CZR_VyrnToolUI_Draw* const pen = GetPenBelow();
  if (CZR_VyrnObject* const drawn = pen ? pen->GetDrawnObject() : nullptr)
    return ZR_HitTestObjectNodes(*drawn, inches, GetGeometry().GetZoom());
  return ZR_HitTestPageNodes(*GetPage(), inches, GetGeometry().GetZoom());
}

// Selects the pressed node, or both ends of the pressed segment. With Shift, a node is added or taken out.
void CZR_VyrnToolUI_ArrowNode::Pick(const CZR_VyrnNodeHit& hit) {
  CZR_VyrnSelection& selection = GetPage()->GetSelection();
  CZR_VyrnNodeSelection& nodes = selection.GetNodes();
  if (!selection.ContainsOrInside(*hit.object)) {
    selection.Clear();
    selection.Add(ZR_GetSelectedFor(*hit.object));
  }
  m_nodes.Clear();
  const bool toggles = hit.node && IsHeld(kShift);
  // Other selected nodes stay so when one of them is pressed: a drag moves them all.
  if (!toggles && hit.node && hit.node->selected)
    nodes.DropControlPoints();
  else if (!toggles)
    nodes.Clear();
  if (hit.node) return nodes.AddNode(*hit.object, *hit.node, toggles ? NodePick::Toggle : NodePick::None);
  for (CZR_VyrnPathPoint* end : {hit.segment->start, hit.segment->end}) {
    // A closed path's last node stands for the first one, too.
    const bool isSeam = end->IsFirst() && end->GetPath()->IsClosed();
    nodes.AddNode(*hit.object, isSeam ? *end->GetPath()->GetLastPoint() : *end, NodePick::None);
  }
}

bool CZR_VyrnToolUI_ArrowNode::OnPress(const ToolEvent& event) {
  m_mark.reset();
  const std::optional<CZR_VyrnNodeHit> hit = FindHit(event.doc);
  if (!hit) {
    GetPage()->GetSelection().Clear();
    return true;
  }
  Pick(*hit);
  m_pull.reset(new Pull{.stamp = GetPage()->GetRoot().GetChangeStamp(),
                        .grabbed = hit->node ? hit->node->position * (1 / kUnitsPerInch) : event.doc,
                        .segment = hit->segment,
                        .makesCusps = IsHeld(kOption)});
  return true;
}

// Copies the outlines of the objects that have selected nodes, and selects the same nodes in the copies.
void CZR_VyrnToolUI_ArrowNode::CopyOutlines() {
  const CZR_VyrnNodeSelection& nodes = GetPage()->GetSelection().GetNodes();
  std::unordered_map<const CZR_VyrnPathPoint*, CZR_VyrnPathPoint*> twins;
  std::unordered_map<const CZR_VyrnObject*, CZR_VyrnObject*> owners;
  for (const CZR_VyrnObject* object : nodes.GetObjects()) {
    CZR_VyrnObject& copy = *m_pull->copies.emplace_back(std::make_unique<CZR_VyrnObjectShape>());
    owners[object] = &copy;
    ZR_VisitDrawnPaths(*object, [&](const CZR_VyrnPath& path) {
      const auto points = copy.GetPathList().AddPath(path.Clone(PathPositions::Current)).GetPoints();
      for (std::size_t i = 0; i < points.size(); ++i) twins[path.GetPoints()[i]] = points[i];
    });
  }
  for (const auto& [object, anchor, handle, path] : nodes.GetEntries()) {
    if (CZR_VyrnPathPoint* const twin = twins[handle ? handle : anchor])
      m_pull->copiedNodes.AddNode(*owners[object], *twin, NodePick::None);
  }
  if (const auto& segment = m_pull->segment) {
    const PathSegment twin{twins[segment->start], twins[segment->control1], twins[segment->control2],
                           twins[segment->end]};
    m_pull->copiedSegment.emplace(twin, m_pull->grabbed * kUnitsPerInch);
  } else if (m_pull->makesCusps) {
    m_pull->copiedNodes.MakeCusp();
  }
}

void CZR_VyrnToolUI_ArrowNode::OnDrag(const ToolEvent& event) {
  if (!m_pull) return StretchBand(event);
  if (m_pull->stamp != GetPage()->GetRoot().GetChangeStamp()) return Interrupt();
  if (m_pull->copies.empty()) CopyOutlines();
  Point travel = event.doc - GetDrag().start;
  constexpr bool kSkipSelected = true;  // objects do not snap to where they were
  if (!m_pull->segment) travel = m_snapper.Snap(*GetPage(), m_pull->grabbed + travel, kSkipSelected) - m_pull->grabbed;
  const Point step = travel - std::exchange(m_pull->travel, travel);
  if (m_pull->copiedSegment)
    m_pull->copiedSegment->Drag(step * kUnitsPerInch);
  else
    m_pull->copiedNodes.MoveNodes(step.x, step.y);
}

void CZR_VyrnToolUI_ArrowNode::Apply(CZR_VyrnPage& page) {
  if (!m_pull) return SelectInBand(page);
  if (m_pull->stamp != page.GetRoot().GetChangeStamp()) return;
  if (m_pull->travel == Point{}) return PickAlone(page);
  if (!m_pull->segment) return MoveNodes(page, m_pull->travel, m_pull->makesCusps);
  ZR_EditOutlines(page.GetDocument(), Text::kMoveSegment, page.GetSelection().GetNodes().GetObjects(), [this] {
    CZR_VyrnSegmentDrag(*m_pull->segment, m_pull->grabbed * kUnitsPerInch).Drag(m_pull->travel * kUnitsPerInch);
  });
}

// A click on one of several selected nodes selects it alone, on release: the press might have begun a drag of them all.
void CZR_VyrnToolUI_ArrowNode::PickAlone(CZR_VyrnPage& page) {
  CZR_VyrnNodeSelection& nodes = page.GetSelection().GetNodes();
  const std::optional<CZR_VyrnNodeHit> hit = FindHit(GetDrag().current);
  if (!hit || !hit->node || !hit->node->selected || IsHeld(kShift) || nodes.GetCount() < 2) return;
  nodes.Clear();
  nodes.AddNode(*hit->object, *hit->node, NodePick::None);
}

void CZR_VyrnToolUI_ArrowNode::SelectInBand(CZR_VyrnPage& page) const {
  constexpr double kReach = 5;  // points
  const CZR_DoubleRect band = GetBand();
  if (std::max(band.Width(), band.Height()) * GetGeometry().GetPointsPerInch() >= kReach)
    return ZR_SelectNodes(page, band);
  if (CZR_VyrnObject* const object = page.FindObjectAtPoint(band.Center(), kReach / GetGeometry().GetZoom()))
    page.GetSelection().Add(*object);
}

void CZR_VyrnToolUI_ArrowNode::OnEnd() {
  m_pull.reset();
  m_snapper.Forget();
  m_nodes.Clear();
}

void CZR_VyrnToolUI_ArrowNode::OnHover(const ToolEvent& event) {
  constexpr unsigned kBlue = 0xFF0000, kGrey = 0x888888;  // 0x00BBGGRR
  const std::optional<CZR_VyrnNodeHit> hit = FindHit(event.doc);
  MatCursor cursor = MatCursor::Node;
  std::optional<NodeMark> mark;
  if (const CZR_VyrnPathPoint* const node = hit ? hit->node : nullptr) {
    cursor = MatCursor::NodeMove;
    mark = {node->position, node->GetKind(), node->selected ? kBlue : kGrey, DrawFlags::SmallMarkers};
  } else if (hit) {
    cursor = MatCursor::NodeEdge;
  }
  m_mat.ShowCursor(cursor);
  if (std::exchange(m_mark, mark) != mark) m_mat.RedrawOverlay();
}

bool CZR_VyrnToolUI_ArrowNode::OnDoubleClick(const ToolEvent& event) {
  if (GetPenBelow()) return true;
  const std::optional<CZR_VyrnNodeHit> hit = FindHit(event.doc);
  if (!hit || hit->node) return false;
  Pick(*hit);
  GetPage()->GetSelection().GetNodes().Clear();
  ZR_EditOutlines(GetPage()->GetDocument(), Text::kEditPath, {&hit->object, 1},
                  [&] { ZR_InsertNode(*hit->segment, event.doc * kUnitsPerInch); });
  return true;
}

bool CZR_VyrnToolUI_ArrowNode::OnKeyDown(const KeyEvent& event) {
  if (!GetPage()) return false;
  if (event.key == Key::Delete || event.key == Key::Backspace) {
    ZR_DeleteSelectedNodes(GetPage()->GetDocument());
    return true;
  }
  const std::optional<Point> direction = ZR_GetArrowDirection(event.key);
  if (direction) MoveNodes(*GetPage(), *direction * ZR_GetNodeStep(GetPage()->GetDocument(), event.modifiers), false);
  return direction.has_value();
}

bool CZR_VyrnToolUI_ArrowNode::OnCommand(Code command) {
  if (command == CommandCode::kDelete) return ZR_DeleteSelectedNodes(GetPage()->GetDocument());
  if (command == CommandCode::kMove && GetPage()->GetSelection().GetNodes().GetCount() > 0) {
    CZR_VyrnObjectMoveDialog(m_mat.GetWorkspace(), CZR_VyrnObjectMoveDialog::Moved::Nodes)
        .DoModal(CZR_VyrnObjectMoveDialog::kLayout);
    return true;
  }
  // The Ctrl of Ctrl+Z has put this tool over the pen, which is to undo its first anchor.
  if (command == CommandCode::kUndo && GetPenBelow()) return GetPenBelow()->OnCommand(command);
  if (command != CommandCode::kSelectAll || GetPenBelow()) return false;
  ZR_SelectNodes(*GetPage(), std::nullopt);
  m_nodes.Clear();
  return true;
}

void CZR_VyrnToolUI_ArrowNode::Deactivate() { OnRefresh(); }

void CZR_VyrnToolUI_ArrowNode::OnRefresh() {
  m_nodes.Clear();
  m_mark.reset();
}

void CZR_VyrnToolUI_ArrowNode::DrawAllNodes(CZR_DrawContext& context) const {
  const CZR_VyrnSelection& selection = GetPage()->GetSelection();
  if (selection.IsEmpty()) return;
  m_nodes.Draw(context, GetGeometry(), [&](CZR_DrawContext& picture, bool isBlank) {
    if (!isBlank) return;
    const CZR_DoubleRect seen = ZR_ScaledBox(GetGeometry().GetVisibleInches(), kUnitsPerInch);
    ZR_ApplyViewTransform(picture, GetGeometry());
    std::vector<CZR_VyrnObject*> objects = ZR_GetNodeObjects(selection.GetObjects());
    std::erase_if(objects, [&seen](const CZR_VyrnObject* object) { return !object->GetVisualBounds().Overlaps(seen); });
    ZR_DrawNodes(picture, objects, DrawFlags::None);
  });
}

void CZR_VyrnToolUI_ArrowNode::DrawOverlay(CZR_DrawContext& context) const {
  if (!GetPage()) return;
  if (m_pull && !m_pull->copies.empty()) {
    constexpr std::size_t kMostWithNodes = 30;  // more would take too long at every move
    for (const ObjectPtr& copy : m_pull->copies) {
      if (m_pull->copies.size() > kMostWithNodes)
        ZR_DrawObjectOutline(context, GetGeometry(), *copy);
      else
        ZR_DrawWithNodes(context, GetGeometry(), *copy, DrawFlags::None);
    }
    return m_snapper.DrawLines(context, GetGeometry());
  }
  DrawAllNodes(context);
  if (IsDragging() && !m_pull) DrawBand(context);
  if (m_mark) m_mark->Draw(context, GetGeometry());
}
