#include "printcut/dialogs/CameraView.h"

#include "core/threads/MainQueue.h"
#include "draw/DrawContext.h"
#include "geometry/Boxes.h"
#include "printcut/Rectify.h"
#include "ui/Theme.h"

bool CameraView::StartCamera(std::string_view name) {
  StopCamera();
  m_newest = std::make_shared<Newest>();
  m_newest->view = this;
  m_camera = ZR_Cameras().start(name, [newest = m_newest](CZR_Image frame) {
    const std::lock_guard lock(newest->mutex);
    if (std::exchange(newest->frame, std::move(frame))) return;  // a call is on its way already
    ZR_PostToMain([newest] {
      const std::lock_guard again(newest->mutex);
      if (newest->view) newest->view->ShowPicture(*std::exchange(newest->frame, {}));
    });
  });
  return m_camera != nullptr;
}

void CameraView::StopCamera() {
  m_camera.reset();
  if (m_newest) m_newest->view = nullptr;
  ShowPicture({});
}

void CameraView::ShowPicture(CZR_Image picture) {
  m_picture = std::move(picture);
  m_crosshair = GetMiddle();
  Redraw();
}

void CameraView::SetPicture(CZR_Image picture) {
  ShowPicture(std::move(picture));
  if (const std::optional<Point> corner = FindStrongestCorner(m_picture)) m_crosshair = *corner + Point{0.5, 0.5};
}

void CameraView::MoveCrosshair(Point by) {
  const Point to = m_crosshair + by, size = GetMiddle() * 2;
  m_crosshair = {std::clamp(to.x, 0., size.x), std::clamp(to.y, 0., size.y)};
  Redraw();
}

Point CameraView::GetCrosshairOffset() const { return m_crosshair - GetMiddle(); }

// A live picture fills the view. A still one is shown whole, so that the user can point at any part of it.
double CameraView::GetZoom() const {
  const Point view = CZR_DoubleRect(GetClientRect()).Center(), picture = GetMiddle();
  const double across = view.x / picture.x, down = view.y / picture.y;
  return m_camera ? std::max(across, down) : std::min({across, down, 1.5});
}

void CameraView::OnMouseDown(const MouseEvent& event) {
  if (!m_camera && !m_picture.IsEmpty()) MoveCrosshair((event.at - GetOrigin()) * (1 / GetZoom()) - m_crosshair);
}

void CameraView::Paint(CZR_DrawContext& context, const CZR_Rect& dirty) {
  constexpr unsigned kWhite = 0xFFFFFF, kRed = 0x4343FF;  // 0x00BBGGRR
  constexpr double kReach = 12, kHalfWidth = 2.5;
  context.FillRect(dirty, kWhite);
  if (!m_picture.IsEmpty()) {
    context.DrawImage(m_picture, ZR_BoxBetween(GetOrigin(), GetOrigin() + GetMiddle() * (2 * GetZoom())));
    const auto [x, y] = GetOrigin() + m_crosshair * GetZoom();
    context.FillRect({x - kReach, y - kHalfWidth, x + kReach, y + kHalfWidth}, kRed);
    context.FillRect({x - kHalfWidth, y - kReach, x + kHalfWidth, y + kReach}, kRed);
  }
  context.SetLineWidth(1);
  context.StrokeRect(ZR_Inset(GetClientRect(), 0.5), ZR_GetTheme().line);
}
