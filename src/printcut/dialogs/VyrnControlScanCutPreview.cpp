#include "printcut/dialogs/VyrnControlScanCutPreview.h"

#include "draw/DrawContext.h"
#include "geometry/Boxes.h"
#include "ui/Theme.h"

namespace {

constexpr double kMargin = 10, kReach = 7;  // points: around the picture, and from the middle of a handle
constexpr unsigned kWhite = 0xFFFFFF, kRed = 0x0000FF, kGreen = 0x00FF00;  // 0x00BBGGRR
constexpr Corner kCorners[] = {TopLeft, TopRight, BottomRight, BottomLeft};

bool IsWithin(Point by, double reach) { return std::abs(by.x) <= reach && std::abs(by.y) <= reach; }

}  // namespace

void CZR_VyrnControlScanCutPreview::SetImage(const CZR_Image& image, Handles handles,
                                             const std::optional<Corners>& at) {
  m_picture = Picture::ForPreview(image);
  m_handles = handles;
  const auto [width, height] = GetImageSize();
  const double inset = std::trunc(std::min(width, height) / 4);
  m_corners = at.value_or(
      Corners{{{inset, inset}, {width - inset, inset}, {width - inset, height - inset}, {inset, height - inset}}});
  m_current.reset();
  m_drag.reset();
  magnifier.Redraw();
  ZoomToFit();
}

Point CZR_VyrnControlScanCutPreview::GetImageSize() const {
  return m_picture ? Point{double(m_picture->GetWidth()), double(m_picture->GetHeight())} : Point{};
}

Point CZR_VyrnControlScanCutPreview::GetOrigin() const {
  const Point corner = CZR_DoubleRect(GetClientRect()).Center() - GetImageSize() * (m_zoom / 2);
  return {std::trunc(corner.x), std::trunc(corner.y)};
}

void CZR_VyrnControlScanCutPreview::ZoomToFit() {
  m_isFitted = true;
  SetContentSize(0, 0);
  const CZR_DoubleRect view = GetClientRect();
  const Point size = GetImageSize() + Point{2 * kMargin, 2 * kMargin};
  const double fitting = std::min(view.Width() / size.x, view.Height() / size.y);
  m_zoom = std::max({fitting - 0.02, fitting / 2, 1e-3});
  Redraw();
}

void CZR_VyrnControlScanCutPreview::ZoomTo(double zoom) {
  constexpr double kLargest = 1e6;  // points: cairo counts no further than 2^23
  const Point size = GetImageSize() * zoom + Point{2 * kMargin, 2 * kMargin};
  if (!m_picture || std::max(size.x, size.y) > kLargest) return;
  const CZR_DoubleRect visible = GetVisibleRect();
  const Point scrolled = Point{visible.left, visible.top} * (zoom / m_zoom);
  m_isFitted = false;
  m_zoom = zoom;
  SetContentSize(long(size.x), long(size.y));
  ScrollTo(long(scrolled.x), long(scrolled.y));
  Redraw();
}

void CZR_VyrnControlScanCutPreview::OnSize(long, long) {
  if (m_isFitted) ZoomToFit();
}

void CZR_VyrnControlScanCutPreview::DrawAll(CZR_DrawContext& context, Point origin, double zoom, double reach) const {
  m_picture->Paint(context, CZR_Matrix::Affine(zoom, 0, 0, zoom, origin.x, origin.y));
  Corners shown = m_corners;
  for (Point& at : shown) at = origin + at * zoom;
  context.SetLineWidth(1);
  if (m_handles == Handles::MatCorners) {
    context.MoveTo(shown.back().x, shown.back().y);
    for (const Point at : shown) context.LineTo(at.x, at.y);
    context.SetColor(kGreen);
    context.Stroke();
    for (const Point at : shown) context.StrokeRect(ZR_BoxAround(at, reach), kRed);
    return;
  }
  for (const Corner corner : kCorners) {
    const auto [x, y] = shown[corner];
    context.FillRect({x - reach, y - 0.5, x + reach, y + 0.5}, kHandleColors[corner]);
    context.FillRect({x - 0.5, y - reach, x + 0.5, y + reach}, kHandleColors[corner]);
  }
}

void CZR_VyrnControlScanCutPreview::Paint(CZR_DrawContext& context, const CZR_Rect& dirty) {
  context.FillRect(dirty, m_picture ? kWhite : 0);
  if (m_picture) DrawAll(context, GetOrigin(), m_zoom, kReach);
}

void CZR_VyrnControlScanCutPreview::Magnifier::Paint(CZR_DrawContext& context, const CZR_Rect& dirty) {
  const CZR_DoubleRect view = GetClientRect();
  context.FillRect(dirty, kWhite);
  if (m_preview.m_current) {
    const Point origin = view.Center() - m_preview.m_corners[*m_preview.m_current];
    m_preview.DrawAll(context, {std::round(origin.x), std::round(origin.y)}, 1, 2 * kReach);
  }
  context.SetLineWidth(1);
  context.StrokeRect(ZR_Inset(view, 0.5), ZR_GetTheme().line);
}

void CZR_VyrnControlScanCutPreview::MoveHandle(Corner corner, Point to) {
  m_current = corner;
  m_corners[corner] = to;
  magnifier.Redraw();
  Redraw();
}

void CZR_VyrnControlScanCutPreview::OnMouseDown(const MouseEvent& event) {
  for (const Corner corner : kCorners) {
    const Point off = event.at - ToView(m_corners[corner]);
    if (!m_picture || event.button != 0 || !IsWithin(off, kReach)) continue;
    m_drag = Drag{off * (1 / m_zoom), event.at, m_corners[corner]};
    return MoveHandle(corner, m_corners[corner]);
  }
}

// With Shift the handle moves by a pixel for each point.
void CZR_VyrnControlScanCutPreview::OnMouseMove(const MouseEvent& event) {
  if (!m_drag || (!m_drag->hasMoved && IsWithin(event.at - m_drag->mouse, 1))) return;
  m_drag->hasMoved = true;
  if (!(event.modifiers & kShift)) {
    m_drag->mouse = event.at;
    m_drag->handle = (event.at - GetOrigin()) * (1 / m_zoom) - m_drag->grab;
  }
  MoveHandle(*m_current, m_drag->handle + event.at - m_drag->mouse);
}

bool CZR_VyrnControlScanCutPreview::OnKeyDown(const KeyEvent& event) {
  constexpr std::pair<Key, Point> kMoves[] = {
      {Key::Space, {}}, {Key::Left, {-1, 0}}, {Key::Right, {1, 0}}, {Key::Up, {0, -1}}, {Key::Down, {0, 1}}};
  const auto* const move = std::ranges::find(kMoves, event.key, &std::pair<Key, Point>::first);
  if (!m_picture || m_drag || move == std::end(kMoves)) return false;
  const Corner corner = m_current ? Corner((*m_current + (event.key == Key::Space)) % 4) : TopLeft;
  MoveHandle(corner, m_corners[corner] + move->second * (event.modifiers & kShift ? 1 : 2 / m_zoom));
  return true;
}
