#include "tools/VyrnToolUI_Shape.h"

#include "canvas/VyrnControlMatUI.h"
#include "canvas/render/Overlay.h"
#include "core/text/SharedTexts.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/ObjectOutput.h"
#include "document/objects/VyrnObjectShape.h"
#include "document/undo/EditScope.h"
#include "document/undo/UndoManager.h"
#include "geometry/Boxes.h"
#include "geometry/Lines.h"
#include "workspace/VyrnWorkspaceUI.h"

namespace Text {
constexpr TextId kChangeShape{4903};
}  // namespace Text

CZR_DoubleRect ShapeDrag::GetBox(bool isSquare) const {
  const CZR_DoubleRect box = ZR_BoxBetween(from, to);
  if (!isSquare && !hasShift) return box;
  const double side = std::max(box.Width(), box.Height());
  return {box.left, box.top, box.left + side, box.top + side};
}

void ShapeTool::ApplyLook(CZR_VyrnObject& shape, const CZR_VyrnObjectStyle& look) const { look.ApplyTo(shape); }

bool ShapeTool::OnPress(const ToolEvent& event) {
  if (const std::optional<Point> size = GetClickSize())
    m_drag = {event.doc * kUnitsPerInch, event.doc * kUnitsPerInch + *size};
  return true;
}

void ShapeTool::OnDrag(const ToolEvent& event) {
  constexpr double kClick = 4;  // points
  const Point start = GetDrag().start;
  if (!ZR_IsNear(start, event.doc, kClick / GetGeometry().GetPointsPerInch()))
    m_drag = {start * kUnitsPerInch, event.doc * kUnitsPerInch, IsHeld(kShift)};
  else if (!GetClickSize())
    m_drag.reset();
  if (!m_drag) return;
  CZR_VyrnObjectShape shape;
  AddOutline(shape.GetPathList(), *m_drag);
  m_mat.ShowNumbers(ZR_ScaledBox(shape.GetBounds(), 1 / kUnitsPerInch), CZR_VyrnControlMatUI::Changing::Size);
}

void ShapeTool::Apply(CZR_VyrnPage& page) {
  if (!m_drag) return;
  m_drag->isFinal = true;
  auto shape = std::make_unique<CZR_VyrnObjectShape>();
  AddOutline(shape->GetPathList(), *m_drag);
  if (shape->GetPathList().GetPaths().empty()) return;
  shape->UpdateTransform();
  const CZR_VyrnObjectStyle& look = page.GetDocument().newLooks.shapes;
  ApplyLook(*shape, look);
  // A user who types a width and then a height gets both.
  if (!look.keepsProportions && !IsRegular()) shape->SetKeepAspectRatio(false);
  m_last = shape->GetId();
  m_lastDrag = *m_drag;
  m_lastBox = shape->GetPathList().GetCurveBounds();
  m_mat.GetWorkspace().AddObjectToPage(std::move(shape), {.where = Placing::AsItIs});
}

void ShapeTool::Deactivate() {
  m_last = -1;
  OnSuspend();
}

CZR_VyrnObject* ShapeTool::FindLast() const {
  CZR_VyrnPage* const page = GetPage();
  CZR_VyrnObject* const shape = page ? page->FindObjectBySerial(m_last) : nullptr;
  return shape && !shape->IsLocked() && shape->IsVisible() ? shape : nullptr;
}

// When options change, the shape is made anew from its drag. So the drag follows where the shape was moved or
// stretched.
void ShapeTool::FollowLast(const CZR_VyrnObject& shape) {
  const CZR_DoubleRect was = std::exchange(m_lastBox, shape.GetPathList().GetCurveBounds());
  const auto follow = [](double place, double from, double size, double newFrom, double newSize) {
    return newFrom + (place - from) * (size > 0 ? newSize / size : 1);
  };
  for (Point* const point : {&m_lastDrag.from, &m_lastDrag.to}) {
    *point = {follow(point->x, was.left, was.Width(), m_lastBox.left, m_lastBox.Width()),
              follow(point->y, was.top, was.Height(), m_lastBox.top, m_lastBox.Height())};
  }
}

void ShapeTool::SetOutline(CZR_VyrnObject& shape, const CZR_VyrnPathList& outline) {
  GetPage()->GetOpenAction()->RecordObjects(shape);
  ZR_SetPathList(shape, outline, PathCopy::All);
  shape.SetMatrix({}, TransformFlags::Store);
  shape.BuildResults();
  m_lastBox = shape.GetPathList().GetCurveBounds();
}

void ShapeTool::ApplyOptions() {
  CZR_VyrnObject* shape = FindLast();
  if (!shape) return;
  FollowLast(*shape);
  CZR_VyrnPathList outline;
  AddOutline(outline, m_lastDrag);
  if (outline.GetPaths().empty()) return;
  // Options that are changed in a row, as by a slider, are one step.
  CZR_VyrnPage& page = *GetPage();
  CZR_UndoManager_Vyrn& history = page.GetDocument().GetUndoManager();
  if (m_changed == std::pair(page.GetRoot().GetChangeStamp(), history.GetUndoAction()) && history.Undo())
    shape = page.FindObjectBySerial(m_last);
  EditScope edit(page.GetDocument(), CZR_String(Text::kChangeShape));
  SetOutline(*shape, outline);
  edit.Commit();
  m_changed = {page.GetRoot().GetChangeStamp(), history.GetUndoAction()};
}

// A rounded rectangle is made anew in the typed size, so that its corners keep their radius. Two shapes are stretched
// as they are: one drawn as a square that no longer is one, and one with a shadow, which counts in the typed size.
void ShapeTool::Resize(const std::function<bool()>& edit) {
  constexpr double kRounding = 0.01;  // units
  CZR_VyrnObject* const shape = FindLast();
  const bool isAloneSelected = shape && std::ranges::equal(GetPage()->GetSelection().GetObjects(), std::array{shape});
  const bool hasShadow = shape && shape->GetStyleObject();
  if (!isAloneSelected || hasShadow) {
    edit();
    return;
  }
  EditScope scope(GetPage()->GetDocument(), CZR_String(Text::kResize));
  if (!edit()) return;
  FollowLast(*shape);
  CZR_VyrnPathList outline;
  AddOutline(outline, m_lastDrag);
  const CZR_DoubleRect box = outline.GetCurveBounds();
  if (ZR_Inset(m_lastBox, -kRounding).Contains(box) && ZR_Inset(box, -kRounding).Contains(m_lastBox))
    SetOutline(*shape, outline);
  else
    m_last = -1;  // from now on, it is a shape like any other
  scope.Commit();
}

void ShapeTool::DrawOverlay(CZR_DrawContext& context) const {
  m_snapper.DrawLines(context, GetGeometry());
  if (!m_drag) return;
  CZR_VyrnObjectShape shape;
  AddOutline(shape.GetPathList(), *m_drag);
  ZR_DrawObjectOutline(context, GetGeometry(), shape, 0);
}
