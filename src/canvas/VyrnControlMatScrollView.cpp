#include "canvas/VyrnControlMatScrollView.h"

#include "document/picking/VyrnSnapGuides.h"

const MatGeometry& CZR_VyrnControlMatScrollView::GetGeometry() const {
  m_geometry.SetVisible(GetVisibleRect());
  return m_geometry;
}

// What is dragged snaps from the same distance on the screen.
void CZR_VyrnControlMatScrollView::UpdateCanvasSize() {
  constexpr double kSnapReach = 10;  // points
  ZR_SnapSettings().tolerance = kSnapReach / m_geometry.GetZoom();
  const auto [width, height] = m_geometry.GetCanvasSize();
  SetContentSize(width, height);
  Redraw();
}

void CZR_VyrnControlMatScrollView::SetMatSize(Point inches) {
  if (inches == m_geometry.GetMatSize()) return;
  m_geometry.SetMatSize(inches);
  UpdateCanvasSize();
}

void CZR_VyrnControlMatScrollView::SetZoom(double zoom) { ZoomAtPoint(zoom, GetGeometry().GetViewCenter()); }

void CZR_VyrnControlMatScrollView::ZoomAbout(double zoom, Point view) {
  const Point held = GetGeometry().GetNearestOnMat(view), doc = m_geometry.ViewToDoc(held);
  m_geometry.SetZoom(zoom);
  const auto [x, y] = m_geometry.HoldPoint(doc, held);
  UpdateCanvasSize();
  ScrollTo(x, y);
}

void CZR_VyrnControlMatScrollView::ZoomAtPoint(double zoom, Point centerInches) {
  m_geometry.SetZoom(zoom);
  UpdateCanvasSize();
  ScrollToPoint(centerInches);
}

void CZR_VyrnControlMatScrollView::ZoomToRect(const CZR_DoubleRect& units) {
  ZoomAtPoint(GetGeometry().GetZoomForRect(units), units.Center() * (1 / kUnitsPerInch));
}

void CZR_VyrnControlMatScrollView::ZoomToFit(bool widthOnly) {
  m_geometry.SetZoom(GetGeometry().GetFitZoom(widthOnly));
  UpdateCanvasSize();
  ScrollTo(0, 0);
}

void CZR_VyrnControlMatScrollView::ScrollToPoint(Point centerInches) {
  const auto [x, y] = GetGeometry().GetScrollPositionFor(centerInches);
  ScrollTo(x, y);
}
