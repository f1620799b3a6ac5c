/*
 * Turns mouse events into the steps of a drag: OnPress may refuse it, OnDrag follows the pointer,
 * and End closes it with Apply and OnEnd. The drag's points live in the mat's drag state, so tools
 * read them from there. Between drags, moves go to OnHover.
 */
#include "tools/DragTool.h"

#include "canvas/VyrnControlMatUI.h"
#include "canvas/render/Overlay.h"
#include "core/settings/RoundLengths.h"
#include "core/settings/groups/ToolSettings.h"
#include "geometry/Boxes.h"
#include "workspace/DisplayUnit.h"

CZR_VyrnDragState& DragTool::GetDrag() const { return m_mat.GetDrag(); }

const MatGeometry& DragTool::GetGeometry() const { return m_mat.GetGeometry(); }

double DragTool::GetLength(double ToolSettings::*setting) const {
  return ZR_GetLength(setting, ZR_GetDisplayUnit(m_mat.GetWorkspace()));
}

ToolEvent DragTool::Snap(const ToolEvent& event) {
  if (!Snaps() || !GetPage()) return event;
  const bool hadLines = m_snapper.HasLines();
  const Point at = m_snapper.Snap(*GetPage(), event.doc, false);
  // Redraws also when the lines have just vanished, to wipe them.
  if (hadLines || m_snapper.HasLines()) m_mat.RedrawOverlay();
  return {event.view, at, event.modifiers};
}

bool DragTool::OnMouseDown(const ToolEvent& event) {
  // Set before OnPress, which may ask IsHeld.
  m_last = event;
  const ToolEvent snapped = Snap(event);
  if (GetPage() && OnPress(snapped)) m_mat.BeginTracking(CZR_VyrnDragState::OfTool, snapped.doc);
  m_mat.RedrawOverlay();
  return true;
}

bool DragTool::OnMouseDragged(const ToolEvent& event) {
  const bool hasMoved = event.view != m_last.view || event.doc != m_last.doc;
  m_last = event;
  if (!GetPage()) return false;
  if (!IsDragging()) {
    OnHover(Snap(event));
  } else if (hasMoved) {
    OnDrag(Snap(event));
    m_mat.RedrawOverlay();
  }
  return true;
}

bool DragTool::OnMouseUp(const ToolEvent& event) {
  // Brings the drag to the point of release before it is applied.
  OnMouseDragged(event);
  End(true);
  return OnMouseDragged(event);  // now without a drag: shows what is below the pointer
}

bool DragTool::End(bool applies) {
  if (!IsDragging()) return false;
  // Tracking ends first, so IsDragging is already false in Apply and OnEnd.
  m_mat.EndTracking(false);
  if (applies && GetPage()) Apply(*GetPage());
  OnEnd();
  return true;
}

void DragTool::StretchBand(const ToolEvent& event) const {
  CZR_VyrnDragState& drag = GetDrag();
  // With a start at 1, an end at 3 and the pointer now at 4, the start becomes 2: the width stays
  // 2.
  if (m_mat.IsSpaceDown() && !m_mat.GetTools().HasTemporary()) drag.start = drag.start + event.doc - drag.current;
  drag.current = event.doc;
}

CZR_DoubleRect DragTool::GetBand() const { return ZR_BoxBetween(GetDrag().start, GetDrag().current); }

void DragTool::DrawBand(CZR_DrawContext& context) const { ZR_DrawRubberBand(context, GetGeometry(), GetBand()); }
