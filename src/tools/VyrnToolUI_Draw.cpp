#include "tools/VyrnToolUI_Draw.h"

#include "canvas/SelectionEdits.h"
#include "canvas/VyrnControlMatUI.h"
#include "canvas/render/Overlay.h"
#include "core/settings/groups/ToolSettings.h"
#include "core/text/SharedTexts.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectStyle.h"
#include "document/objects/VyrnObject.h"
#include "document/objects/VyrnObjectShape.h"
#include "document/undo/EditScope.h"
#include "geometry/Lines.h"
#include "geometry/VyrnSegmentDrag.h"
#include "ui/Arrows.h"
#include "workspace/CommandCodes.h"

namespace Text {
constexpr TextId kInsertNode{4048};
}  // namespace Text

namespace {

using Anchor = CZR_VyrnToolUI_Draw::Anchor;

constexpr unsigned kWhite = 0xFFFFFF, kBlue = 0xFF0000;  // 0x00BBGGRR

// Starts at the outline's pen node. Without handles the segment is a straight line.
void AddSegment(CZR_VyrnPathList& outline, const Anchor& from, const Anchor& to, bool closes) {
  CZR_VyrnPath& path = *outline.GetPenPath();
  path.PenStartSegment(false, to.at.x, to.at.y);
  path.GetPenNode()->GetOutgoingHandle()->Place(from.handle);
  // The next segment is begun, too: its end pulls the new anchor's handles out. FinishPenPath trims it away.
  path.PenStartSegment(false, to.handle.x, to.handle.y);
  path.PenDragSegmentEnd(true, to.handle.x, to.handle.y);
  outline.PenCommitNode(to.handle != to.at, closes);
}

ObjectPtr MakeSegment(const Anchor& from, const Anchor& to) {
  auto shape = std::make_unique<CZR_VyrnObjectShape>();
  CZR_VyrnPathList& outline = shape->GetPathList();
  outline.BeginPenPath(from.at.x, from.at.y);
  outline.GetPenPath()->PenDropStart();
  AddSegment(outline, from, to, false);
  outline.FinishPenPath(PenEnd::Trim);
  return shape;
}

bool IsOpenEnd(const CZR_VyrnPathPoint& node) {
  return !node.GetPath()->IsClosed() && (node.IsFirst() || node.IsLast());
}

bool HasHandlesInLine(NodeType type) { return type == NodeType::Smooth || type == NodeType::Symmetric; }

}  // namespace

CZR_VyrnPath* CZR_VyrnToolUI_Draw::GetPath() const {
  CZR_VyrnObject* const object = m_drawn && GetPage() ? GetPage()->FindObjectBySerial(m_drawn->id) : nullptr;
  if (!object || object->IsLocked() || !object->IsVisible() || object->GetStyleObject()) return nullptr;
  CZR_VyrnPath* const path = object->GetPathList().GetPath(m_drawn->path);
  return path && !path->IsClosed() && path->GetPointCount() > 0 ? path : nullptr;
}

CZR_VyrnObject* CZR_VyrnToolUI_Draw::GetDrawnObject() const {
  return GetPath() ? GetPage()->FindObjectBySerial(m_drawn->id) : nullptr;
}

std::optional<Anchor> CZR_VyrnToolUI_Draw::GetEnd() const {
  const CZR_VyrnPath* const path = GetPath();
  if (!path) {
    const bool hasFirst = m_drawn && m_drawn->isNew && GetPage() && !GetPage()->FindObjectBySerial(m_drawn->id);
    return hasFirst ? m_first : std::nullopt;
  }
  const CZR_VyrnPathPoint& end = *(m_drawn->atStart ? path->GetFirstPoint() : path->GetLastPoint());
  if (m_first && ZR_IsNear(m_first->at, end.position, 1e-6)) return m_first;
  const CZR_VyrnPathPoint* const behind = m_drawn->atStart ? end.GetOutgoingHandle() : end.GetIncomingHandle();
  // The path goes on smoothly: the next handle mirrors the one behind the node.
  const bool mirrors = behind && HasHandlesInLine(end.GetNodeType());
  return Anchor{end.position, mirrors ? end.position * 2 - behind->position : end.position};
}

bool CZR_VyrnToolUI_Draw::IsConstrained() const {
  return IsHeld(kShift) || ZR_Settings<ToolSettings>().draw_bez_constrain;
}

CZR_VyrnToolUI_Draw::Action CZR_VyrnToolUI_Draw::GetActionOn(const CZR_VyrnPathPoint& node) const {
  const bool isDrawnEnd = m_drawn->atStart ? node.IsFirst() : node.IsLast();
  if (isDrawnEnd) return Action::MakeCusp;
  return IsOpenEnd(node) ? Action::Close : Action::Remove;
}

// A press adds an anchor; on a node or segment of the path it edits the path instead. Those are looked for below the
// pointer first, and then where the pointer has snapped to.
std::optional<CZR_VyrnNodeHit> CZR_VyrnToolUI_Draw::AimWhileDrawing(const ToolEvent& event, const Anchor& end) {
  constexpr bool kSkipSelected = true;  // the path that is drawn
  Point at = m_snapper.Snap(*GetPage(), event.doc, kSkipSelected) * kUnitsPerInch;
  if (IsConstrained()) at = end.at + ZR_AlongNearestDirection(at - end.at);
  m_aim = {Action::Add, at};
  const CZR_VyrnPath* const path = GetPath();
  if (!path) {
    constexpr double kReach = 4;  // points
    if (at == end.at || ZR_Distance(event.doc * kUnitsPerInch, end.at) * GetGeometry().GetZoom() < kReach)
      m_aim = {Action::MakeCusp, end.at};
    return std::nullopt;
  }
  for (const Point pointer : {event.doc, at * (1 / kUnitsPerInch)}) {
    const std::optional<CZR_VyrnNodeHit> hit =
        ZR_HitTestObjectNodes(*GetDrawnObject(), pointer, GetGeometry().GetZoom());
    if (!hit) continue;
    const CZR_VyrnPathPoint& node = hit->node ? *hit->node : *hit->segment->start;
    if (node.GetPath() != path || node.IsControlPoint()) continue;
    if (hit->node)
      m_aim = {.action = GetActionOn(node),
               .at = node.position,
               .mark = NodeMark{node.position, PointKind::Anchor, kWhite, DrawFlags::None}};
    else
      m_aim = {Action::Insert, pointer * kUnitsPerInch};
    return hit;
  }
  return std::nullopt;
}

std::optional<CZR_VyrnNodeHit> CZR_VyrnToolUI_Draw::TakeAim(const ToolEvent& event) {
  if (const std::optional<Anchor> end = GetEnd()) return AimWhileDrawing(event, *end);
  m_aim = {Action::Begin, m_snapper.Snap(*GetPage(), event.doc, false) * kUnitsPerInch};
  const std::optional<CZR_VyrnNodeHit> hit = ZR_HitTestPageNodes(*GetPage(), event.doc, GetGeometry().GetZoom());
  if (!hit || (hit->node && hit->node->IsControlPoint())) return std::nullopt;
  m_aim->object = hit->object->GetId();
  m_aim->action = Action::BeginOnPath;
  if (IsHeld(kOption)) m_aim->action = hit->node ? Action::Remove : Action::Insert;
  if (m_aim->action == Action::Insert) m_aim->at = event.doc * kUnitsPerInch;
  if (!hit->node) return hit;
  m_aim->mark = {hit->node->position, PointKind::Anchor, kBlue, DrawFlags::None};
  if (IsOpenEnd(*hit->node) && !hit->object->GetStyleObject()) {
    m_aim->action = Action::TakeUp;
    m_aim->at = hit->node->position;
  }
  return hit;
}

void CZR_VyrnToolUI_Draw::OnHover(const ToolEvent& event) {
  // In the order of the actions.
  constexpr MatCursor kCursors[] = {MatCursor::PenStart, MatCursor::PenNode, MatCursor::PenNode2,  MatCursor::Pen,
                                    MatCursor::PenNode,  MatCursor::PenNode, MatCursor::PenRemove, MatCursor::PenAdd};
  TakeAim(event);
  m_mat.ShowCursor(kCursors[std::size_t(m_aim->action)]);
  m_mat.RedrawOverlay();
}

bool CZR_VyrnToolUI_Draw::OnPress(const ToolEvent& event) {
  const std::optional<CZR_VyrnNodeHit> hit = TakeAim(event);
  const Aim& aim = *m_aim;
  switch (aim.action) {
    case Action::MakeCusp:
      SetEndType(NodeType::Cusp);
      return false;
    case Action::Remove:
    case Action::Insert:
      EditHit(*hit);
      return false;
    case Action::Begin:
    case Action::BeginOnPath:
      m_drawn.emplace();
      m_first = {aim.at, aim.at};
      GetPage()->GetSelection().Clear();
      break;
    case Action::TakeUp:
      TakeUp(*hit->object, *hit->node);
      break;
    case Action::Add:
    case Action::Close:
      break;
  }
  m_placed = {aim.at, aim.at};
  return true;
}

void CZR_VyrnToolUI_Draw::TakeUp(CZR_VyrnObject& object, const CZR_VyrnPathPoint& end) {
  const auto paths = object.GetPathList().GetPaths();
  const auto path = std::ranges::find(paths, end.GetPath(), &std::unique_ptr<CZR_VyrnPath>::get);
  m_drawn = {object.GetId(), std::size_t(path - paths.begin()), !end.IsLast(), false};
  m_first.reset();
  GetPage()->GetSelection().Clear();
  GetPage()->GetSelection().Add(ZR_GetSelectedFor(object));
}

void CZR_VyrnToolUI_Draw::EditHit(const CZR_VyrnNodeHit& hit) {
  CZR_VyrnDocument& document = GetPage()->GetDocument();
  CZR_VyrnNodeSelection& nodes = GetPage()->GetSelection().GetNodes();
  nodes.Clear();
  if (!hit.node) {
    ZR_EditOutlines(document, GetPath() ? Text::kEditPath : Text::kInsertNode, {&hit.object, 1},
                    [&, at = m_aim->at] { ZR_InsertNode(*hit.segment, at); });
    return;
  }
  nodes.AddNode(*hit.object, *hit.node, NodePick::None);
  ZR_DeleteSelectedNodes(document);
  nodes.Clear();
}

void CZR_VyrnToolUI_Draw::OnDrag(const ToolEvent& event) {
  constexpr double kClick = 5;  // points
  const Point travel = event.doc - GetDrag().start;
  const bool isClick = std::max(std::abs(travel.x), std::abs(travel.y)) * GetGeometry().GetPointsPerInch() <= kClick;
  if (isClick && m_placed->handle == m_placed->at) return;
  m_placed->handle = m_aim->action == Action::Close ? m_placed->at + travel * kUnitsPerInch : event.doc * kUnitsPerInch;
}

void CZR_VyrnToolUI_Draw::Apply(CZR_VyrnPage& page) {
  const std::optional<Anchor> from = GetEnd();
  const Anchor to = *m_placed;
  const Action action = m_aim->action;
  if (!from) return;
  if (action != Action::Add && action != Action::Close) {
    if (to.handle != to.at) m_first = to;
    return;
  }
  if (!GetPath()) return AddFirstSegment(page, *from, to);
  EditEnd([&](CZR_VyrnPathList& outline) { AddSegment(outline, *from, to, action == Action::Close); });
}

void CZR_VyrnToolUI_Draw::AddFirstSegment(CZR_VyrnPage& page, const Anchor& from, const Anchor& to) {
  ObjectPtr shape = MakeSegment(from, to);
  shape->SetName("<path>");
  page.GetDocument().newLooks.shapes.ApplyTo(*shape);
  m_drawn->id = shape->GetId();
  EditScope edit(page.GetDocument(), CZR_String(Text::kEditPath));
  page.GetSelection().Clear();
  page.GetSelection().Add(*page.AddObject(std::move(shape), AddFlags::LayerColor));
  edit.Commit();
}

void CZR_VyrnToolUI_Draw::EditEnd(const std::function<void(CZR_VyrnPathList&)>& edit) {
  CZR_VyrnObject* const object = GetDrawnObject();
  CZR_VyrnPath* const path = GetPath();
  if (!path) return;
  CZR_VyrnSelection& selection = GetPage()->GetSelection();
  selection.Clear();
  selection.Add(ZR_GetSelectedFor(*object));
  ZR_EditOutlines(GetPage()->GetDocument(), Text::kEditPath, {&object, 1}, [&] {
    CZR_VyrnPathList& outline = object->GetPathList();
    constexpr bool kBeginsSegment = false;  // `edit` does that, if it wants one
    outline.ContinueFromNode(*(m_drawn->atStart ? path->GetFirstPoint() : path->GetLastPoint()), kBeginsSegment);
    edit(outline);
    outline.FinishPenPath(PenEnd::Trim);
    if (m_drawn->atStart) path->Reverse();  // reversed back: the path keeps its direction
    // A new path's gradient grows with it. That of an older path stays where the user may have laid it.
    if (const GradientPtr gradient = object->GetGradient().value; gradient && m_drawn->isNew)
      ZR_FitGradient(*object, gradient, nullptr);
  });
}

void CZR_VyrnToolUI_Draw::SetEndType(NodeType type) {
  const Point at = GetEnd()->at;
  if (m_first && m_first->at == at && !HasHandlesInLine(type)) m_first->handle = at;
  EditEnd([&](CZR_VyrnPathList& outline) {
    outline.GetPenPath()->PenStartSegment(false, at.x, at.y);  // only a node between two segments has a type
    outline.GetPenPath()->PenSetNodeType(type);
  });
}

void CZR_VyrnToolUI_Draw::MoveEnd(Point by) {
  if (m_first && m_first->at == GetEnd()->at) m_first = {m_first->at + by, m_first->handle + by};
  EditEnd([by](CZR_VyrnPathList& outline) { outline.GetPenPath()->PenMoveNode(by.x, by.y); });
}

bool CZR_VyrnToolUI_Draw::OnKeyDown(const KeyEvent& event) {
  const bool hasShift = event.modifiers & kShift;
  const std::optional<Point> direction = ZR_GetArrowDirection(event.key);
  const bool deletes = event.key == Key::Delete || event.key == Key::Backspace;
  if (deletes && !GetEnd()) return DragTool::OnKeyDown(event);
  if (!direction && !deletes && event.key != Key::Return) return false;
  if (event.key == Key::Return && (hasShift || ZR_Settings<ToolSettings>().draw_bez_constrain))
    EditEnd([](CZR_VyrnPathList& outline) { outline.FinishPenPath(PenEnd::Close); });
  if (!direction)
    Deactivate();
  else if (GetEnd())
    MoveEnd(*direction * ZR_GetNodeStep(GetPage()->GetDocument(), event.modifiers) * kUnitsPerInch);
  m_mat.RedrawOverlay();
  return true;
}

bool CZR_VyrnToolUI_Draw::OnCommand(Code command) {
  if (!GetEnd()) return false;
  if (const std::optional<NodeType> type = ZR_GetNodeTypeOf(command))
    SetEndType(*type);
  else if (command == CommandCode::kUndo && !GetPath())
    m_first.reset();
  else
    return false;
  m_mat.RedrawOverlay();
  return true;
}

bool CZR_VyrnToolUI_Draw::GoesOnAfter(Code command) const {
  return command == CommandCode::kUndo || command == CommandCode::kRedo || ZR_GetNodeTypeOf(command);
}

bool CZR_VyrnToolUI_Draw::Cancel() {
  DragTool::Cancel();
  Deactivate();
  m_mat.RedrawOverlay();
  return true;
}

void CZR_VyrnToolUI_Draw::Deactivate() {
  m_drawn.reset();
  m_first.reset();
  OnSuspend();
}

void CZR_VyrnToolUI_Draw::OnSuspend() {
  m_aim.reset();
  DragTool::OnSuspend();
}

// The segment from the path's end to the pointer, and the handles of the anchor that was placed last.
void CZR_VyrnToolUI_Draw::DrawNextSegment(CZR_DrawContext& context, const Anchor& end) const {
  const MatGeometry& geometry = GetGeometry();
  const bool leadsOn = m_aim && (m_aim->action == Action::Add || m_aim->action == Action::Close);
  if (leadsOn) {
    const Anchor next = m_placed ? *m_placed : Anchor{m_aim->at, m_aim->at};
    ZR_DrawObjectOutline(context, geometry, *MakeSegment(end, next));
  }
  const auto [at, handle] = m_placed ? *m_placed : end;
  const Point behind = m_placed && leadsOn ? at * 2 - handle : at;
  ZR_DrawPolyline(context, geometry, std::array{behind * (1 / kUnitsPerInch), handle * (1 / kUnitsPerInch)}, 0);
  for (const Point tip : {behind, handle})
    if (tip != at) NodeMark{tip, PointKind::Control, kWhite, DrawFlags::SmallMarkers}.Draw(context, geometry);
  NodeMark{at, PointKind::Anchor, kBlue, DrawFlags::SmallMarkers}.Draw(context, geometry);
}

void CZR_VyrnToolUI_Draw::DrawOverlay(CZR_DrawContext& context) const {
  CZR_VyrnPage* const page = GetPage();
  if (!page) return;
  const MatGeometry& geometry = GetGeometry();
  const std::optional<Anchor> end = GetEnd();
  const CZR_VyrnObject* edited = nullptr;
  if (end)
    edited = GetDrawnObject();
  else if (m_aim)
    edited = page->FindObjectBySerial(m_aim->object);
  if (edited) ZR_DrawWithNodes(context, geometry, *edited, DrawFlags::SmallMarkers);
  if (end) DrawNextSegment(context, *end);
  if (!m_aim) return;
  if (m_aim->mark) m_aim->mark->Draw(context, geometry);
  m_snapper.DrawLines(context, geometry);
}
