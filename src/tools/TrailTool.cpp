#include "tools/TrailTool.h"

#include "canvas/VyrnControlMatUI.h"
#include "canvas/render/Overlay.h"
#include "core/MessageBox.h"
#include "core/settings/groups/ToolSettings.h"
#include "document/VyrnDocument.h"
#include "document/VyrnPage.h"
#include "document/objects/VyrnObject.h"
#include "pathops/Brush.h"
#include "ui/WaitCursor.h"
#include "workspace/LargeWork.h"
#include "workspace/VyrnWorkspaceUI.h"

namespace Text {
constexpr TextId kErase{4089}, kStrokeTooLarge{19002};
}  // namespace Text

namespace {

constexpr unsigned kBlack = 0, kBlue = 0xFF0000;  // 0x00BBGGRR

std::vector<Point> ToInches(std::span<const Point> units) {
  std::vector<Point> inches;
  for (const Point at : units) inches.push_back(at * (1 / kUnitsPerInch));
  return inches;
}

// The settings file may hold anything.
Tip MakeTip(double inches, TipShape shape) {
  constexpr double kFinest = 0.001;
  return {inches > kFinest ? std::min(inches, kWidestTip) * kUnitsPerInch : kFinest * kUnitsPerInch,
          shape == TipShape::Square};
}

}  // namespace

bool TrailTool::OnPress(const ToolEvent& event) {
  m_trail = {event.doc * kUnitsPerInch};
  return true;
}

void TrailTool::OnDrag(const ToolEvent& event) {
  DragTool::OnDrag(event);
  m_trail.push_back(event.doc * kUnitsPerInch);
}

void TrailTool::OnEnd() {
  m_trail.clear();
  m_picture.Clear();
}

void TrailTool::DrawOverlay(CZR_DrawContext& context) const {
  if (m_trail.empty()) return;
  m_picture.Draw(context, GetGeometry(), [this](CZR_DrawContext& picture, bool isBlank) {
    if (isBlank || m_drawn < m_trail.size()) DrawPiece(picture, std::span(m_trail).subspan(isBlank ? 0 : m_drawn - 1));
    m_drawn = m_trail.size();
  });
}

void CZR_VyrnToolUI_SelectLasso::DrawPiece(CZR_DrawContext& context, std::span<const Point> piece) const {
  context.SetDashStyle(1);
  ZR_DrawPolyline(context, GetGeometry(), ToInches(piece), kBlue);
}

void CZR_VyrnToolUI_SelectLasso::Apply(CZR_VyrnPage& page) {
  const std::unique_ptr<CZR_VyrnPath> loop = ZR_TrailToLoop(m_trail);
  CZR_VyrnSelection& selection = page.GetSelection();
  selection.Clear();
  page.SelectObjectsTouchingPath(selection, *loop, PickFlags::None);
  if (IsHeld(kShift)) page.SelectObjectsTouchingPath(selection, *loop, PickFlags::Touching);
}

void CZR_VyrnToolUI_DrawFreehand::DrawPiece(CZR_DrawContext& context, std::span<const Point> piece) const {
  ZR_DrawPolyline(context, GetGeometry(), ToInches(piece), kBlack);
}

void CZR_VyrnToolUI_DrawFreehand::Apply(CZR_VyrnPage& page) {
  ObjectPtr line = ZR_TrailToCurve(m_trail, ZR_Settings<ToolSettings>().freehand_smooth);
  if (!line) return;
  page.GetDocument().newLooks.shapes.ApplyAsLineTo(*line);
  m_mat.GetWorkspace().AddObjectToPage(std::move(line), {.where = Placing::AsItIs});
}

Tip CZR_VyrnToolUI_DrawBrush::GetTip() const {
  return MakeTip(GetLength(&ToolSettings::brush_thick), ZR_Settings<ToolSettings>().brush_shape);
}

void CZR_VyrnToolUI_DrawBrush::OnHover(const ToolEvent& event) {
  m_pointer = event.doc;
  m_mat.RedrawOverlay();
}

void CZR_VyrnToolUI_DrawBrush::AddSweep(CZR_DrawContext& context, std::span<const Point> piece) const {
  context.Save();
  ZR_ApplyViewTransform(context, GetGeometry());
  GetTip().AddSweep(context, piece);
  context.Restore();
  context.SetFillRule(0);
}

void CZR_VyrnToolUI_DrawBrush::DrawPiece(CZR_DrawContext& context, std::span<const Point> piece) const {
  AddSweep(context, piece);
  context.SetColor(kBlack);
  context.Fill();
}

void CZR_VyrnToolUI_DrawBrush::DrawOverlay(CZR_DrawContext& context) const {
  TrailTool::DrawOverlay(context);
  const std::optional<Point> pointer = IsDragging() ? GetDrag().current : m_pointer;
  if (pointer) ZR_DrawPolyline(context, GetGeometry(), ToInches(GetTip().GetOutline(*pointer * kUnitsPerInch)), kBlack);
}

void CZR_VyrnToolUI_DrawBrush::Apply(CZR_VyrnPage& page) {
  {
    const CZR_WaitCursor wait;
    if (ObjectPtr area = ZR_TrailToArea(m_trail, GetTip())) return UseArea(page, std::move(area));
  }
  ZR_MessageBoxById(Text::kStrokeTooLarge);
}

// A brush stroke is always filled. For a laser, new shapes are only lines: the stroke would be cut out, not engraved.
void CZR_VyrnToolUI_DrawBrush::UseArea(CZR_VyrnPage& page, ObjectPtr area) {
  NewLooks& looks = page.GetDocument().newLooks;
  const bool isLine = looks.shapes.Get().GetFillType().value == FillType::None;
  (isLine ? looks.texts : looks.shapes).ApplyTo(*area);
  m_mat.GetWorkspace().AddObjectToPage(std::move(area), {.where = Placing::AsItIs});
}

Tip CZR_VyrnToolUI_Erase::GetTip() const {
  return MakeTip(GetLength(&ToolSettings::erase_thick), ZR_Settings<ToolSettings>().erase_shape);
}

void CZR_VyrnToolUI_Erase::DrawPiece(CZR_DrawContext& context, std::span<const Point> piece) const {
  if (ZR_Settings<ToolSettings>().erase_inverse) return CZR_VyrnToolUI_DrawBrush::DrawPiece(context, piece);
  AddSweep(context, piece);
  m_mat.FillWithBareMat(context);
}

void CZR_VyrnToolUI_Erase::UseArea(CZR_VyrnPage& page, ObjectPtr area) {
  ZR_RunEdit(page.GetDocument(), CZR_String(Text::kErase), [&] {
    if (ZR_Settings<ToolSettings>().erase_inverse)
      ZR_MergeBrushStroke(page, *area);
    else
      ZR_EraseWithPath(page, *area, ZR_Settings<ToolSettings>().erase_keep_closed);
    return true;
  });
}
