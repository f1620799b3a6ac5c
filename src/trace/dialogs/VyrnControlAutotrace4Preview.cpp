#include "trace/dialogs/VyrnControlAutotrace4Preview.h"

#include <cmath>

#include "document/objects/VyrnObject.h"
#include "geometry/Lines.h"

using Preview = CZR_VyrnControlAutotrace4Preview;

namespace {

constexpr double kMargin = 10, kZoomStep = 0.1;
constexpr double kKeyStep = CropDrag::kHandleSize;  // on the screen: the pointer steps over no handle
constexpr int kMostSamples = 4;                     // each way, for a pixel of the screen
// 0xBBGGRR
constexpr unsigned kWhite = 0xFFFFFF, kBlack = 0, kInk = 0x5AFF5A, kCroppedInk = 0x00FF00, kShade = 0x404040,
                   kFrame = 0x888888, kHandle = 0x111111, kDraggedHandle = 0xFF0000;

// What each byte of a bitmap is shown as.
std::array<ZR_RGBA, 256> OverlayColors(const CZR_Image& bitmap, unsigned ink) {
  std::array<ZR_RGBA, 256> colors;
  colors.fill(ZR_RGBA(kWhite));
  if (bitmap.GetPalette().empty()) std::fill_n(colors.begin(), 128, ZR_RGBA(ink));
  std::ranges::copy(bitmap.GetPalette(), colors.begin());
  return colors;
}

// The rows or columns of the picture that are sampled for `count` pixels of the screen, so many for each; -1: outside
// the picture.
std::vector<long> SamplePlaces(long first, long count, int samples, double origin, double zoom, long limit) {
  std::vector<long> places(count * samples);
  for (std::size_t i = 0; i < places.size(); ++i) {
    const double place = (first + (i + 0.5) / samples - origin) / zoom;
    places[i] = place >= 0 && place < limit ? long(place) : -1;
  }
  return places;
}

}  // namespace

void Preview::Refresh() {
  m_buffered = {};
  Redraw();
}

void Preview::SetResult(ObjectPtr traced) {
  m_traced = std::move(traced);
  m_pathsView = {};
  Refresh();
}

void Preview::SetOverlayAlpha(double transparency) {
  m_transparency = transparency;
  Refresh();
}

void Preview::SetEditMode(EditMode mode) {
  OnFocusLost();
  m_editMode = mode;
  m_brush.reset();
  Refresh();
}

void Preview::SetPicking(bool isPicking) {
  OnFocusLost();
  m_isPicking = isPicking;
  m_brush.reset();
  Refresh();
}

void Preview::Zoom(ZoomKind kind) {
  const CZR_Image& picture = m_run.GetPicture();
  const CZR_Rect visible = GetVisibleRect();
  const double before = m_zoom;
  m_fits = kind == ZoomKind::Fit;
  if (m_fits) {
    const double fit = std::min(std::max(visible.Width(), 1L) / (picture.GetWidth() + 2 * kMargin),
                                std::max(visible.Height(), 1L) / (picture.GetHeight() + 2 * kMargin));
    m_zoom = std::max(fit - 0.02, fit * 0.8);
    SetContentSize(0, 0);
  } else {
    m_zoom = kind == ZoomKind::In ? m_zoom + kZoomStep : std::max(m_zoom - kZoomStep, std::min(m_zoom, kZoomStep));
    SetContentSize(long(picture.GetWidth() * m_zoom + 2 * kMargin), long(picture.GetHeight() * m_zoom + 2 * kMargin));
    ScrollTo(long(visible.left / before * m_zoom), long(visible.top / before * m_zoom));
  }
  Refresh();
}

void Preview::OnSize(long, long) {
  if (m_fits)
    Zoom(ZoomKind::Fit);
  else
    Refresh();
}

Point Preview::GetOrigin() const {
  const auto along = [this](long room, long pixels) {
    const double free = room - pixels * m_zoom;
    return std::floor(m_fits ? free / 2 : std::max(free / 2, kMargin));
  };
  const CZR_Rect visible = GetVisibleRect();
  return {along(visible.Width(), m_run.GetPicture().GetWidth()),
          along(visible.Height(), m_run.GetPicture().GetHeight())};
}

// Painting

void Preview::Paint(CZR_DrawContext& context, const CZR_Rect& dirty) {
  const CZR_Rect visible = GetVisibleRect();
  if (!m_run.HasSource()) return context.FillRect(dirty, kWhite);
  if (m_buffered != visible || m_deviceScale != context.GetDeviceScale()) {
    m_deviceScale = context.GetDeviceScale();
    if (!m_backBuffer.CreateSurface(visible.Width(), visible.Height(), SurfaceKind::Rgb, m_deviceScale)) return;
    m_buffered = visible;
    RenderPixels(visible);
  }
  m_backBuffer.DrawTo(context, visible.left, visible.top);
  if (m_traced && !m_isPicking) DrawPaths(context, visible);

  context.Save();
  context.Translate(GetOrigin().x, GetOrigin().y);
  context.Scale(m_zoom, m_zoom);
  context.SetLineWidth(1 / m_zoom);
  DrawCropFrame(context);
  if (m_brush) context.StrokeRect(GetBrushAt(*m_brush), kBlack);
  context.Restore();
  DrawKeyPointer(context);
}

void Preview::DrawPaths(CZR_DrawContext& context, const CZR_Rect& visible) {
  const PathsView view{visible, m_zoom, m_deviceScale, m_run.GetSettings().m_bShowNodes};
  if (view != m_pathsView) {
    if (!m_paths.CreateSurface(visible.Width(), visible.Height(), SurfaceKind::Argb, m_deviceScale)) return;
    m_pathsView = view;
    m_paths.Clear();
    m_paths.Save();
    m_paths.Translate(GetOrigin().x - visible.left, GetOrigin().y - visible.top);
    m_paths.Scale(m_zoom, m_zoom);
    m_paths.SetScale(m_zoom);
    DrawFlags flags = DrawFlags::Stroke | DrawFlags::Members | DrawFlags::Hairline;
    if (view.hasNodes) flags = flags | DrawFlags::Nodes | DrawFlags::SmallMarkers;
    m_traced->Draw(m_paths, flags, {});
    m_paths.Restore();
  }
  m_paths.DrawTo(context, visible.left, visible.top);
}

// Draws the picture, with the bitmap over it, into m_backBuffer: each pixel of the screen is the mean of several
// samples.
void Preview::RenderPixels(const CZR_Rect& part) {
  const CZR_Image &picture = m_run.GetPicture(), &bitmap = m_run.GetBitmap();
  const std::array<ZR_RGBA, 256> overlay = OverlayColors(bitmap, m_run.IsCropped() ? kCroppedInk : kInk);
  const int opacity = m_isPicking ? 0 : int(std::lround((1 - m_transparency) * 256));
  const double zoom = m_zoom * m_deviceScale;
  const Point origin = (GetOrigin() - Point(m_buffered.left, m_buffered.top)) * m_deviceScale;
  const auto toBuffer = [&](long view, long from, long limit) {
    return std::clamp(std::lround((view - from) * m_deviceScale), 0L, limit);
  };
  const long left = toBuffer(part.left, m_buffered.left, m_backBuffer.GetPixelWidth());
  const long top = toBuffer(part.top, m_buffered.top, m_backBuffer.GetPixelHeight());
  const long width = toBuffer(part.right, m_buffered.left, m_backBuffer.GetPixelWidth()) - left;
  const long height = toBuffer(part.bottom, m_buffered.top, m_backBuffer.GetPixelHeight()) - top;
  const int samples = int(std::min<double>(std::ceil(1 / zoom), kMostSamples));
  const std::vector<long> columns = SamplePlaces(left, width, samples, origin.x, zoom, picture.GetWidth());
  const std::vector<long> rows = SamplePlaces(top, height, samples, origin.y, zoom, picture.GetHeight());

  m_backBuffer.Flush();
  std::vector<std::array<int, 3>> darkness;  // of a row, from blue to red: how far from white, summed
  for (long y = 0; y < height; ++y) {
    darkness.assign(width, {});
    for (const long row : std::span(rows).subspan(y * samples, samples)) {
      if (row < 0) continue;  // beyond the picture all is white, which adds no darkness
      for (long x = 0; x < width; ++x)
        for (const long column : std::span(columns).subspan(x * samples, samples)) {
          if (column < 0) continue;
          const std::uint8_t* const under = picture.GetPixelAddress(column, row);
          const ZR_RGBA over = overlay[bitmap.IsEmpty() ? 255 : *bitmap.GetPixelAddress(column, row)];
          darkness[x][0] += (255 - under[2]) * (256 - opacity) + (255 - over.blue) * opacity;
          darkness[x][1] += (255 - under[1]) * (256 - opacity) + (255 - over.green) * opacity;
          darkness[x][2] += (255 - under[0]) * (256 - opacity) + (255 - over.red) * opacity;
        }
    }
    std::uint8_t* pixel = m_backBuffer.GetPixelData() + (top + y) * m_backBuffer.GetStride() + left * 4;
    for (const std::array<int, 3>& sums : darkness) {
      for (const int sum : sums) *pixel++ = std::uint8_t(255 - sum / (256 * samples * samples));
      *pixel++ = 255;
    }
  }
  m_backBuffer.MarkDirty();
}

void Preview::DrawCropFrame(CZR_DrawContext& context) const {
  const CZR_Rect& crop = m_run.GetCrop();
  context.AddRectangle(m_run.GetPicture().GetRect());
  context.AddRectangle(crop);
  context.SetFillRule(1);  // even-odd: the shade leaves out the crop
  context.SetColorAlpha(kShade, 0.5);
  context.Fill();
  if (m_editMode != EditMode::Crop) return;

  context.SetDash(std::array{2 / m_zoom, 2 / m_zoom});
  context.StrokeRect(crop, kFrame);
  const double half = CropDrag::kHandleSize / 2 / m_zoom;
  for (const CropDrag::Handle handle : CropDrag::kHandles) {
    const auto [x, y] = CropDrag::PlaceOf(handle, crop);
    const bool isDragged = m_cropDrag && m_cropDrag->GetHandle() == handle;
    context.FillRect({x - half, y - half, x + half, y + half}, isDragged ? kDraggedHandle : kHandle);
  }
}

// The pointer

std::optional<unsigned> Preview::GetColorAt(Point view) const {
  const Point pixel = ToPixel(view);
  return m_run.GetPicture().GetPixel(long(std::floor(pixel.x)), long(std::floor(pixel.y)));
}

CZR_Rect Preview::GetBrushAt(Point pixel) const {
  const long left = std::lround(pixel.x - m_brushSize / 2.0), top = std::lround(pixel.y - m_brushSize / 2.0);
  return {left, top, left + m_brushSize, top + m_brushSize};
}

CZR_Rect Preview::ViewRectAround(const CZR_DoubleRect& pixels) const {
  const Point from = ToView({pixels.left, pixels.top}), to = ToView({pixels.right, pixels.bottom});
  return {long(from.x) - 2, long(from.y) - 2, long(to.x) + 3, long(to.y) + 3};
}

void Preview::MoveBrush(Point pixel) {
  const Point from = m_brush.value_or(pixel);
  CZR_DoubleRect swept = GetBrushAt(from);
  swept.Include(GetBrushAt(pixel));
  m_brush = pixel;
  if (m_isPainting) {
    const long steps = long(std::max(std::abs(pixel.x - from.x), std::abs(pixel.y - from.y))) + 1;
    for (long step = 1; step <= steps; ++step)
      m_run.PaintMask(GetBrushAt(ZR_Lerp(from, pixel, double(step) / steps)), m_paintsInk);
    if (m_buffered == GetVisibleRect()) RenderPixels(ViewRectAround(swept));
  }
  Redraw(ViewRectAround(swept));
}

void Preview::OnMouseDown(const MouseEvent& event) {
  if (!m_run.HasSource()) return;
  if (m_isPicking) return m_OnColorPicked.Fire(GetColorAt(event.at));
  const Point pixel = ToPixel(event.at);
  if (m_editMode == EditMode::Crop) {
    m_cropDrag = CropDrag::Begin(m_run.GetCrop(), pixel, m_zoom);
    Redraw();
  } else if (m_editMode == EditMode::DrawMask) {
    MoveBrush(pixel);
    m_isPainting = true;
    MoveBrush(pixel);
  }
}

void Preview::OnMouseMove(const MouseEvent& event) {
  if (m_keyPointer)
    OnFocusLost();
  else
    MovePointer(event.at);
}

void Preview::MovePointer(Point view) {
  if (m_isPicking) {
    if (const std::optional<unsigned> color = GetColorAt(view)) m_OnColorHovered.Fire(*color);
  } else if (m_cropDrag) {
    m_run.SetCrop(m_cropDrag->DragTo(ToPixel(view), m_run.GetPicture().GetRect()));
    Redraw();
  } else if (m_editMode == EditMode::DrawMask) {
    MoveBrush(ToPixel(view));
  }
}

void Preview::OnMouseUp(const MouseEvent&) {
  m_isPainting = false;
  if (std::exchange(m_cropDrag, std::nullopt)) Refresh();
}

void Preview::OnMouseLeave() {
  if (!m_isPainting && std::exchange(m_brush, std::nullopt)) Redraw();
}

// The keys

bool Preview::OnKeyDown(const KeyEvent& event) {
  const Point way{double((event.key == Key::Right) - (event.key == Key::Left)),
                  double((event.key == Key::Down) - (event.key == Key::Up))};
  if (m_isPicking && event.key == Key::Escape) {
    m_OnColorPicked.Fire(std::nullopt);
    return true;
  }
  const bool hasUse = m_run.HasSource() && (m_isPicking || m_editMode != EditMode::None);
  if (!hasUse || (way == Point{} && event.key != Key::Space)) return false;

  const CZR_DoubleRect picture = m_run.GetPicture().GetRect(), seen = GetVisibleRect();
  const Point wanted =
      m_keyPointer.value_or(ToPixel(seen.Center())) + way * ((event.modifiers & kShift ? 1 : kKeyStep) / m_zoom);
  // A crop or a brush may reach the picture's very edge, but a colour is picked from a pixel within.
  const double inset = m_isPicking ? 0.5 : 0;
  m_keyPointer = {std::clamp(wanted.x, inset, picture.right - inset),
                  std::clamp(wanted.y, inset, picture.bottom - inset)};
  const Point at = ToView(*m_keyPointer);
  ScrollTo(long(std::min(std::max(seen.left, at.x + kMargin - seen.Width()), at.x - kMargin)),
           long(std::min(std::max(seen.top, at.y + kMargin - seen.Height()), at.y - kMargin)));
  MovePointer(at);
  Redraw();
  if (event.key == Key::Space) {
    if (m_isPainting || m_cropDrag)
      OnMouseUp({});
    else
      OnMouseDown({.at = at});
  }
  return true;
}

void Preview::OnFocusLost() {
  if (!std::exchange(m_keyPointer, std::nullopt)) return;
  OnMouseUp({});
  m_brush.reset();
  Redraw();
}

// The pointer that is moved by keys. It has two colours, to be seen on any picture.
void Preview::DrawKeyPointer(CZR_DrawContext& context) const {
  if (!m_keyPointer) return;
  const double x = std::floor(ToView(*m_keyPointer).x), y = std::floor(ToView(*m_keyPointer).y);
  const unsigned ink = m_isPainting || m_cropDrag ? kDraggedHandle : kBlack;
  for (const auto& [rim, color] : {std::pair(1.0, kWhite), std::pair(0.0, ink)}) {
    context.FillRect({x - kMargin - rim, y - rim, x + kMargin + 1 + rim, y + 1 + rim}, color);
    context.FillRect({x - rim, y - kMargin - rim, x + 1 + rim, y + kMargin + 1 + rim}, color);
  }
}
