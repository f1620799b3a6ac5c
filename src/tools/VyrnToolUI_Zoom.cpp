/*
 * Changes how the mat is seen, by zooming in, zooming out or dragging it. A zoom drag stretches a
 * band, and Apply then fits that band or, if it stayed tiny, zooms about the point of the press.
 * Both zoom tools finish with KeepZoom, so the document stores what the view really reached.
 */
#include "tools/VyrnToolUI_Zoom.h"

#include <cmath>

#include "canvas/VyrnControlMatUI.h"
#include "document/VyrnDocument.h"
#include "geometry/Boxes.h"
#include "workspace/VyrnWorkspaceUI.h"

namespace {

// One step in and one out do not cancel: 1.2 * 0.8 = 0.96.
constexpr double kCloser = 1.2, kFurther = 0.8;

// The document remembers the zoom that the view has now, which may have stopped at a limit.
void KeepZoom(CZR_VyrnControlMatUI& mat) {
  CZR_VyrnWorkspaceUI& workspace = mat.GetWorkspace();
  workspace.GetDocument()->SetZoom(mat.GetGeometry().GetZoom());
  workspace.Changed(Change::Mat);
}

}  // namespace

void CZR_VyrnToolUI_Zoom::OnDrag(const ToolEvent& event) {
  constexpr double kClick = 10;  // points
  StretchBand(event);
  const CZR_DoubleRect band = GetBand();
  // Measured on the screen, so the limit is the same at any zoom. Once passed, it stays passed,
  // even if the band shrinks again.
  m_hasFrame |= std::max(band.Width(), band.Height()) * GetGeometry().GetPointsPerInch() > kClick;
}

void CZR_VyrnToolUI_Zoom::Apply(CZR_VyrnPage&) {
  const MatGeometry& geometry = GetGeometry();
  if (m_hasFrame)
    m_mat.ZoomToRect(ZR_ScaledBox(GetBand(), kUnitsPerInch));
  else
    m_mat.ZoomAbout(geometry.GetZoom() * (IsHeld(kOption) ? kFurther : kCloser), geometry.DocToView(GetDrag().start));
  KeepZoom(m_mat);
}

void CZR_VyrnToolUI_Zoom::DrawOverlay(CZR_DrawContext& context) const {
  if (m_hasFrame) DrawBand(context);
}

bool CZR_VyrnToolUI_ZoomOut::OnMouseDown(const ToolEvent& event) {
  constexpr double kFurthest = 0.2;
  const double zoom = m_mat.GetGeometry().GetZoom();
  if (zoom <= kFurthest) return true;
  // From 0.22 the step would give 0.176, so it stops at 0.2.
  m_mat.ZoomAbout(std::max(zoom * kFurther, kFurthest), event.view);
  KeepZoom(m_mat);
  return true;
}

bool CZR_VyrnToolUI_Hand::OnPress(const ToolEvent& event) {
  m_mat.MakeRoom();
  m_grabbed = event.view + GetGeometry().GetScrollPosition();
  return true;
}

void CZR_VyrnToolUI_Hand::OnDrag(const ToolEvent& event) {
  const Point to = m_grabbed - event.view;
  m_mat.ScrollTo(std::lround(to.x), std::lround(to.y));
  // At the canvas's edge the mat stops, while the pointer goes on.
  m_grabbed = event.view + GetGeometry().GetScrollPosition();
}
