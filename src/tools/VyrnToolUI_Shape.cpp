#include "tools/VyrnToolUI_Shape.h"

#include <cmath>

#include "canvas/VyrnControlMatUI.h"
#include "canvas/render/Overlay.h"
#include "core/settings/VyrnAppSettings.h"
#include "document/VyrnDocument.h"
#include "document/VyrnObjectStyle.h"
#include "document/VyrnPage.h"
#include "document/undo/EditScope.h"
#include "workspace/VyrnWorkspaceUI.h"

namespace Text {
constexpr TextId kChangeShape{4903};
}  // namespace Text

namespace {

CZR_DoubleRect ToUnits(const CZR_DoubleRect& inches) {
  constexpr double kInch = MatGeometry::kUnitsPerInch;
  return {inches.left * kInch, inches.top * kInch, inches.right * kInch, inches.bottom * kInch};
}

// A square grows from the box's top left corner.
CZR_DoubleRect GetBox(Point from, Point to, bool isSquare) {
  CZR_DoubleRect box{std::min(from.x, to.x), std::min(from.y, to.y), std::max(from.x, to.x), std::max(from.y, to.y)};
  if (!isSquare) return box;
  const double side = std::max(box.Width(), box.Height());
  return {box.left, box.top, box.left + side, box.top + side};
}

}  // namespace

bool ShapeTool::IsDrawing() const { return m_mat.GetDrag().GetKind() == CZR_VyrnDragState::Shape; }

bool ShapeTool::OnMouseDown(const ToolEvent& event) {
  m_mat.BeginTracking(CZR_VyrnDragState::Shape, nullptr, event.doc);
  return true;
}

bool ShapeTool::OnMouseDragged(const ToolEvent& event) {
  if (!IsDrawing()) return false;
  const double least = 4 / m_mat.GetGeometry().GetPointsPerInch();
  CZR_VyrnDragState& drag = m_mat.GetDrag();
  drag.current = event.doc;
  const Point travel = drag.current - drag.start;
  m_shape.reset();
  if (std::abs(travel.x) >= least || std::abs(travel.y) >= least) {
    m_box = GetBox(drag.start, drag.current, event.modifiers & kShift || ZR_AppSettings().draw_shape_constain);
    m_shape = std::make_unique<CZR_VyrnObjectShape>();
    AddOutline(m_shape->GetPathList(), ToUnits(m_box));
  }
  m_mat.RedrawOverlay();
  return true;
}

bool ShapeTool::OnMouseUp(const ToolEvent& event) {
  if (m_mat.GetDrag().current != event.doc) OnMouseDragged(event);
  return Cancel();
}

bool ShapeTool::Cancel() {
  if (!IsDrawing()) return false;
  Finish();
  m_mat.EndTracking(false);
  return true;
}

void ShapeTool::Finish() {
  if (!m_shape) return;
  ZR_DefaultStyle().ApplyTo(*m_shape);
  m_shape->SetKeepAspectRatio(ZR_AppSettings().keep_proportions_by_default);
  const std::int64_t id = m_shape->GetId();
  if (!m_mat.GetWorkspace().AddObjectToPage(std::move(m_shape), {.where = Placing::AsItIs})) return;
  m_last = id;
  m_lastBox = m_box;
}

void ShapeTool::RebuildLast() {
  CZR_VyrnPage* const page = m_mat.GetWorkspace().GetCurrentPage();
  CZR_VyrnObject* const shape = page ? page->FindObjectBySerial(m_last) : nullptr;
  if (!shape || shape->IsLocked()) return;  // it may have been undone or deleted
  EditScope edit(page->GetDocument(), CZR_String(Text::kChangeShape));
  edit.GetAction().RecordObjects(*shape);
  shape->ClearPaths();
  AddOutline(shape->GetPathList(), ToUnits(m_lastBox));
  shape->UpdateTransform();
  shape->SetModified();
  edit.Commit();
}

void ShapeTool::DrawOverlay(CZR_DrawContext& context) const {
  if (m_shape) ZR_DrawObjectOutline(context, m_mat.GetGeometry(), *m_shape, 0);
}
