#include "canvas/MatGeometry.h"

#include <cmath>

void MatGeometry::SetZoom(double zoom) {
  if (!(zoom > 0)) return;
  m_zoom = std::clamp(zoom, kSmallestZoom, kLargestZoom);
  m_roomBefore = m_roomAfter = {};
  m_isHeld = false;
}

void MatGeometry::Center() {
  if (m_isHeld) return;
  const auto [width, height] = GetContentSize();
  const CZR_Point<long> room{std::max(0L, m_visible.Width() - width), std::max(0L, m_visible.Height() - height)};
  m_roomBefore = {std::min((room.x + m_covered) / 2, room.x), room.y / 2};
  m_roomAfter = {room.x - m_roomBefore.x, room.y - m_roomBefore.y};
}

CZR_Rect MatGeometry::GetMatRect() const {
  const long frame = 2 * (GetOuterFrame() + GetInnerFrame());
  const auto length = [&](double inches) {
    return static_cast<long>(inches * GetPointsPerInch() + static_cast<double>(frame));
  };
  const long left = kMarginBefore + m_roomBefore.x, top = kMarginBefore + m_roomBefore.y;
  return {left, top, left + length(m_mat.x), top + length(m_mat.y)};
}

CZR_Point<long> MatGeometry::GetCanvasSize() const {
  const CZR_Rect mat = GetMatRect();
  return {mat.right + kMarginAfter + m_roomAfter.x, mat.bottom + kMarginAfter + m_roomAfter.y};
}

CZR_Point<long> MatGeometry::GetContentSize() const {
  const auto [width, height] = GetCanvasSize();
  if (m_isHeld) return {width, height};
  return {width - m_roomBefore.x - m_roomAfter.x, height - m_roomBefore.y - m_roomAfter.y};
}

CZR_Point<long> MatGeometry::GetScrollRange() const {
  const auto [width, height] = GetCanvasSize();
  return {std::max(0L, width - m_visible.Width()), std::max(0L, height - m_visible.Height())};
}

Point MatGeometry::GetMatOrigin() const {
  const double before = GetSpaceBefore();
  return {before + static_cast<double>(m_roomBefore.x), before + static_cast<double>(m_roomBefore.y)};
}

double MatGeometry::GetSpaceBefore() const {
  return static_cast<double>(kMarginBefore + GetOuterFrame() + GetInnerFrame());
}

CZR_Point<long> MatGeometry::GetWholeSize() const {
  return {static_cast<long>(m_mat.x + 0.95), static_cast<long>(m_mat.y + 0.95)};
}

Point MatGeometry::GetScrollPosition() const {
  return {static_cast<double>(m_visible.left), static_cast<double>(m_visible.top)};
}

Point MatGeometry::GetViewSize() const {
  return {static_cast<double>(m_visible.Width()), static_cast<double>(m_visible.Height())};
}

Point MatGeometry::ViewToDoc(Point view) const {
  return (view + GetScrollPosition() - GetMatOrigin()) * (1 / GetPointsPerInch());
}

Point MatGeometry::DocToView(Point doc) const {
  return doc * GetPointsPerInch() + GetMatOrigin() - GetScrollPosition();
}

CZR_DoubleRect MatGeometry::DocRectToView(const CZR_DoubleRect& inches) const {
  const Point from = DocToView({inches.left, inches.top}), to = DocToView({inches.right, inches.bottom});
  return {from.x, from.y, to.x, to.y};
}

CZR_DoubleRect MatGeometry::GetVisibleInches() const {
  const Point from = ViewToDoc({0, 0}), to = ViewToDoc(GetViewSize());
  return {from.x, from.y, to.x, to.y};
}

Point MatGeometry::GetViewCenter() const { return ViewToDoc(GetViewSize() * 0.5); }

// The point at a share (0 to 1) of the mat's width and height, or of the view's where the mat is larger than the view.
Point MatGeometry::PointInMat(double share) const {
  const double before = GetSpaceBefore();
  const auto place = [&](double from, double to, double view) {
    const double at = to - from + before > view ? view * share : from + (to - from) * share;
    return std::clamp(at, std::min(std::max(from, 0.0), view), std::max(std::min(to, view), 0.0));
  };
  const auto [width, height] = GetWholeSize();
  const CZR_DoubleRect mat = DocRectToView({0, 0, static_cast<double>(width), static_cast<double>(height)});
  const Point view = GetViewSize();
  return {place(mat.left, mat.right, view.x), place(mat.top, mat.bottom, view.y)};
}

Point MatGeometry::GetDefaultPlacePoint() const {
  constexpr double kFromEdge = 0.3;  // inches
  constexpr double kParts = 1000;    // of an inch: the place is the same in windows of nearly the same size
  const Point at = PointInMat(0.25);
  const double least = GetSpaceBefore() + kFromEdge * GetPointsPerInch();
  const Point place = ViewToDoc({std::max(at.x, least), std::max(at.y, least)});
  return {std::round(place.x * kParts) / kParts, std::round(place.y * kParts) / kParts};
}

Point MatGeometry::GetPlaceFor(Point size) const {
  const auto place = [](double at, double length, double mat) {
    return at + length > mat ? std::max((mat - length) / 2, 0.) : at;
  };
  const Point at = GetDefaultPlacePoint();
  return {place(at.x, size.x, m_mat.x), place(at.y, size.y, m_mat.y)};
}

double MatGeometry::GetFitZoom(bool widthOnly) const {
  constexpr double kFrame = 2 * (kOuterFrame + kInnerFrame), kMargins = kMarginBefore + kMarginAfter;
  const Point view = GetViewSize() - Point{double(m_covered), 0};
  const double x = (view.x - kMargins) / (kFrame + kUnitsPerInch * m_mat.x);
  const double y = (view.y - kMargins) / (kFrame + kUnitsPerInch * m_mat.y);
  return std::clamp(widthOnly ? x : std::min(x, y), kSmallestZoom, kLargestZoom);
}

double MatGeometry::GetZoomForRect(const CZR_DoubleRect& units) const {
  const Point view = GetViewSize();
  const double zoom = std::min(view.x / units.Width(), view.y / units.Height());
  return zoom > 0 ? std::clamp(zoom, kSmallestZoom, kLargestZoom) : m_zoom;
}

// The middle of the mat. Of a mat that is too high for the view, the middle of what is seen from its top edge on.
Point MatGeometry::GetZoomCenter() const {
  constexpr double kFrame = kOuterFrame + kInnerFrame;
  const double room = (GetViewSize().y - kMarginBefore) / m_zoom;
  const bool fits = kUnitsPerInch * m_mat.y + kFrame <= room;
  return {m_mat.x / 2, fits ? m_mat.y / 2 : (room - kFrame) / kUnitsPerInch / 2};
}

CZR_Point<long> MatGeometry::GetScrollPositionFor(Point centerInches) const {
  const Point wanted = centerInches * GetPointsPerInch() + GetMatOrigin() - GetViewSize() * 0.5;
  const auto [right, bottom] = GetScrollRange();
  const auto limit = [](double at, long range) {
    return at > 0 ? static_cast<long>(std::min(at, static_cast<double>(range))) : 0;
  };
  return {limit(wanted.x, right), limit(wanted.y, bottom)};
}

CZR_Point<long> MatGeometry::HoldPoint(Point doc, Point view, const CZR_DoubleRect& reach) {
  m_roomBefore = m_roomAfter = {};
  const Point origin = GetMatOrigin(), wanted = doc * GetPointsPerInch() + origin - view;
  const CZR_Point<long> canvas = GetCanvasSize(), at{std::lround(wanted.x), std::lround(wanted.y)};
  // The empty room that is needed on either side to scroll that far, and to reach the objects beside the mat.
  const auto before = [&](long start, double inches, double matStart) {
    return std::max({0L, -start, kMarginBefore - std::lround(inches * GetPointsPerInch() + matStart)});
  };
  const auto after = [&](long end, double inches, double matStart, long size) {
    return std::max({0L, end - size, std::lround(inches * GetPointsPerInch() + matStart) + kMarginAfter - size});
  };
  m_roomBefore = {before(at.x, reach.left, origin.x), before(at.y, reach.top, origin.y)};
  m_roomAfter = {after(at.x + m_visible.Width(), reach.right, origin.x, canvas.x),
                 after(at.y + m_visible.Height(), reach.bottom, origin.y, canvas.y)};
  m_isHeld = m_roomBefore != CZR_Point<long>() || m_roomAfter != CZR_Point<long>();
  return {at.x + m_roomBefore.x, at.y + m_roomBefore.y};
}

Point MatGeometry::GetNearestIn(const CZR_DoubleRect& inches, Point view) const {
  const CZR_DoubleRect area = DocRectToView(inches);
  const Point size = GetViewSize(),
              at{std::clamp(view.x, area.left, area.right), std::clamp(view.y, area.top, area.bottom)};
  return {std::clamp(at.x, 0.0, size.x), std::clamp(at.y, 0.0, size.y)};
}
