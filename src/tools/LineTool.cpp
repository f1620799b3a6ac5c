/*
 * Draws a straight line from press to pointer and, on release, uses it to cut objects, bridge
 * stencils or set gradients; the ruler just measures along it. The line is held in the shared drag
 * state, whose points Apply can still read after the drag. Cutting and bridging first gather the
 * objects that the line crosses, and each change to the page runs as one edit.
 */
#include "tools/LineTool.h"

#include "canvas/VyrnControlMatUI.h"
#include "canvas/render/Overlay.h"
#include "core/settings/groups/ToolSettings.h"
#include "core/text/SharedTexts.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectStyle.h"
#include "document/objects/VyrnObject.h"
#include "document/selection/Editable.h"
#include "document/undo/UndoAction_Vyrn.h"
#include "geometry/Lines.h"
#include "pathops/Knife.h"
#include "pathops/StencilBridge.h"
#include "workspace/LargeWork.h"

namespace Text {
constexpr TextId kStencilBridge{4088}, kGradientLine{19001};
}  // namespace Text

namespace {

// Finds the objects that the line crosses. Clears the selection, since the edit may replace the objects in it.
ObjectList FindCrossed(CZR_VyrnPage& page, const CZR_VyrnDragState& line) {
  page.GetSelection().Clear();
  CZR_VyrnSelection crossed;
  // A click without travel crosses nothing, so the list stays empty.
  if (line.start != line.current) page.SelectObjectsOnSegment(crossed, line.start, line.current);
  // Copied, as `crossed` ends with this function.
  return {crossed.GetObjects().begin(), crossed.GetObjects().end()};
}

}  // namespace

bool LineTool::OnPress(const ToolEvent&) {
  m_mat.ShowSelection(CZR_VyrnControlMatUI::SelectionLook::Hidden);
  return true;
}

void LineTool::OnDrag(const ToolEvent& event) {
  CZR_VyrnDragState& line = GetDrag();
  // Shift turns the line to the nearest of the preferred directions, as seen from its start.
  line.current = event.modifiers & kShift ? line.start + ZR_AlongNearestDirection(event.doc - line.start) : event.doc;
}

// Runs after an interrupted drag as well, so the selection that OnPress hid comes back.
void LineTool::OnEnd() { m_mat.ShowSelection(CZR_VyrnControlMatUI::SelectionLook::Frame); }

void LineTool::DrawOverlay(CZR_DrawContext& context) const {
  if (!IsDragging()) return;
  context.SetDashStyle(1);
  ZR_DrawPolyline(context, GetGeometry(), std::array{GetDrag().start, GetDrag().current}, GetColor());
  context.SetDashStyle(0);
}

void CZR_VyrnToolUI_Cut::Apply(CZR_VyrnPage& page) {
  const auto [from, to] = std::pair(GetDrag().start, GetDrag().current);
  const ObjectList crossed = FindCrossed(page, GetDrag());
  double reach = 0;  // the knife cuts along the whole line, beyond both ends of the drag
  // Distance to the centre, plus the object's diagonal, plus 1: for a centre 5 away and a size of
  // 3 by 4 this is 5 + 5 + 1 = 11. The cut then runs from 11 before the press to 11 beyond it,
  // past both sides of the object.
  for (const CZR_VyrnObject* object : crossed)
    reach = std::max(reach, ZR_Distance(from, object->GetCenter()) + ZR_Length(object->GetSize()) + 1);
  ZR_RunEdit(page.GetDocument(), CZR_String(Text::kCutObjects), [&] {
    ZR_KnifeCut(crossed, ZR_PointAlong(to, from, from, reach), ZR_PointAlong(from, to, from, reach));
    return true;
  });
}

void CZR_VyrnToolUI_StencilBridge::Apply(CZR_VyrnPage& page) {
  const ObjectList crossed = FindCrossed(page, GetDrag());
  const double width = GetLength(&ToolSettings::stencil_width);
  // Written this way round, the test also stops a width that is not a number.
  if (!(width > 0)) return;
  const StencilBridge bridge{GetDrag().start, GetDrag().current, width, ZR_Settings<ToolSettings>().stencil_neg};
  ZR_RunEdit(page.GetDocument(), CZR_String(Text::kStencilBridge), [&] {
    ZR_ApplyStencilBridge(crossed, bridge);
    return true;
  });
}

void CZR_VyrnToolUI_StencilBridge::DrawOverlay(CZR_DrawContext& context) const {
  constexpr unsigned kDarkBlue = 0x880000;  // 0x00BBGGRR
  LineTool::DrawOverlay(context);
  const auto [from, to] = std::pair(GetDrag().start, GetDrag().current);
  // A line without length has no perpendicular to offset along.
  if (!IsDragging() || from == to) return;
  // Half the width to either side of the line; the first corner is repeated below to close the
  // outline.
  const Point side = ZR_OffsetPerpendicular(from, to, GetLength(&ToolSettings::stencil_width) / 2) - from;
  ZR_DrawPolyline(context, GetGeometry(), std::array{from + side, to + side, to - side, from - side, from + side},
                  kDarkBlue);
}

void CZR_VyrnToolUI_Gradient::Apply(CZR_VyrnPage& page) {
  ObjectList objects = ZR_GetEditable(page.GetSelection().GetObjects());
  std::erase_if(objects, [](const CZR_VyrnObject* object) {
    const FillType type = object->GetFillType().value;
    return type != FillType::Gradient && type != FillType::Mixed;  // a group may have both
  });
  ZR_RunEdit(page.GetDocument(), CZR_String(Text::kGradientLine),
             [&, start = GetDrag().start, end = GetDrag().current] {
               // Recorded before the loop changes the objects, so the step holds their earlier
               // state.
               page.GetDocument().GetOpenAction()->RecordTransforms(objects);
               for (CZR_VyrnObject* object : objects) ZR_SetGradientLine(*object, start, end);
               return true;
             });
}

void CZR_VyrnToolUI_Ruler::OnDrag(const ToolEvent& event) {
  LineTool::OnDrag(event);
  // A copy, which outlasts the drag: the measured line remains until the next drag or Deactivate.
  m_measured = {GetDrag().start, GetDrag().current};
  m_mat.m_OnToolValues.Fire(0);
}

void CZR_VyrnToolUI_Ruler::Deactivate() {
  m_measured.reset();
  OnSuspend();
}

void CZR_VyrnToolUI_Ruler::DrawOverlay(CZR_DrawContext& context) const {
  LineTool::DrawOverlay(context);
  m_snapper.DrawLines(context, GetGeometry());
}
