#include "canvas/VyrnControlMatScrollView.h"

#include "document/picking/VyrnSnapGuides.h"

const MatGeometry& CZR_VyrnControlMatScrollView::GetGeometry() const {
  m_geometry.SetVisible(GetVisibleRect());
  m_geometry.Center();
  return m_geometry;
}

// A dragged object snaps to a line that is ten points away on the screen, at any zoom.
static void SetSnapReach(double zoom) {
  constexpr double kReach = 10;  // points
  ZR_SnapSettings().tolerance = kReach / zoom;
}

void CZR_VyrnControlMatScrollView::UpdateCanvasSize() {
  SetSnapReach(m_geometry.GetZoom());
  const auto [width, height] = m_geometry.GetContentSize();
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
  const Point held = GetGeometry().GetNearestIn(GetReach(), view), doc = m_geometry.ViewToDoc(held);
  ZoomHolding(zoom, doc, held);
}

void CZR_VyrnControlMatScrollView::ZoomHolding(double zoom, Point doc, Point view) {
  m_geometry.SetZoom(zoom);
  m_geometry.SetVisible(GetVisibleRect());
  const auto [x, y] = m_geometry.HoldPoint(doc, view, GetReach());
  UpdateCanvasSize();
  ScrollTo(x, y);
}

CZR_DoubleRect CZR_VyrnControlMatScrollView::GetMatInches() const {
  return {0, 0, m_geometry.GetMatSize().x, m_geometry.GetMatSize().y};
}

void CZR_VyrnControlMatScrollView::ZoomAtPoint(double zoom, Point centerInches) {
  if (!GetMatInches().Contains(centerInches) && GetReach().Contains(centerInches)) {
    const CZR_Rect view = GetVisibleRect();
    return ZoomHolding(zoom, centerInches, {double(view.Width()) / 2, double(view.Height()) / 2});
  }
  m_geometry.SetZoom(zoom);
  UpdateCanvasSize();
  ScrollToPoint(centerInches);
}

void CZR_VyrnControlMatScrollView::ZoomToRect(const CZR_DoubleRect& units) {
  ZoomAtPoint(GetGeometry().GetZoomForRect(units), units.Center() * (1 / kUnitsPerInch));
}

void CZR_VyrnControlMatScrollView::ZoomToFit(bool widthOnly) {
  m_geometry.SetZoom(GetGeometry().GetFitZoom(widthOnly));
  SetSnapReach(m_geometry.GetZoom());
  // A mat that fits needs no size of its own: one would bring scroll bars when the window gets smaller.
  const bool fits = GetGeometry().GetScrollRange() == CZR_Point<long>();
  const auto [width, height] = fits ? CZR_Point<long>() : m_geometry.GetContentSize();
  SetContentSize(width, height);
  ScrollTo(0, 0);
  Redraw();
}

void CZR_VyrnControlMatScrollView::ScrollToPoint(Point centerInches) {
  const auto [x, y] = GetGeometry().GetScrollPositionFor(centerInches);
  ScrollTo(x, y);
}
